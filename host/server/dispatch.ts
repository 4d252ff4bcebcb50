/*
 * Routes a window's call frames to the operations of its families and answers each call by its id
 * with a value, a parcel name or a failure. The map from openFamilies is where Dispatcher looks a
 * member up. Arguments come inside the frame or, by name, through Deliveries; an answer whose JSON
 * is longer than LARGEST_FRAME waits in Parcels for a separate fetch. Answers can go out in
 * another order than the calls came in.
 */
import { randomUUID } from "node:crypto";
import { LARGEST_FRAME, type HostFrame, type PageFrame } from "../../bridge/rules/frames";
import type { Family, Page } from "../family";
import { JsonText } from "../jsonText";
import type { OpenPage } from "./pages";

type Operation = (...values: unknown[]) => unknown;

/** Families differ in their members; the dispatcher only knows names. */
export interface AnyFamily extends Pick<Family<object>, "group"> {
  listeners?: readonly string[];
  open(page: Page): object;
}

/** The names under which the page finds a set of families. */
export function memberNames(families: AnyFamily[], operations: Map<string, Operation>): string[] {
  const listeners = families.flatMap((family) =>
    (family.listeners ?? []).map((name) => fullName(family, name)),
  );
  return [...operations.keys(), ...listeners];
}

function fullName(family: AnyFamily, name: string): string {
  return family.group ? `${family.group}.${name}` : name;
}

export function openFamilies(families: AnyFamily[], page: OpenPage): Map<string, Operation> {
  const operations = new Map<string, Operation>();
  for (const family of families) {
    for (const [name, operation] of Object.entries(family.open(page) as Record<string, Operation>)) {
      // Keys are full names: group "a" and member "b" give "a.b". Of two operations with the same
      // full name, the later one stays.
      operations.set(fullName(family, name), operation);
    }
  }
  return operations;
}

/** Answers too large for the socket, until the page has fetched them. */
export class Parcels {
  private readonly waiting = new Map<string, string | Buffer>();

  put(text: string | Buffer): string {
    const name = randomUUID();
    this.waiting.set(name, text);
    // An answer that is not fetched is dropped after two minutes. The timer is unreferenced, so it
    // does not keep the process alive.
    setTimeout(() => this.waiting.delete(name), 120_000).unref();
    return name;
  }

  take(name: string): string | Buffer | null {
    const text = this.waiting.get(name) ?? null;
    this.waiting.delete(name);
    return text;
  }
}

/** Arguments that arrive over HTTP, before or after the call that names them. */
export class Deliveries {
  private readonly arrived = new Map<string, PromiseWithSettle>();

  deliver(name: string, text: string): void {
    this.slot(name).settle(text);
  }

  async receive(name: string): Promise<unknown[]> {
    // Whichever of deliver and receive comes first makes the slot and the other finds it, so their
    // order does not matter.
    const slot = this.slot(name);
    const timer = setTimeout(() => slot.fail(new Error("The request did not arrive whole.")), 120_000);
    try {
      return JSON.parse(await slot.promise) as unknown[];
    } finally {
      clearTimeout(timer);
      this.arrived.delete(name);
    }
  }

  private slot(name: string): PromiseWithSettle {
    let slot = this.arrived.get(name);
    if (!slot) {
      slot = promiseWithSettle();
      this.arrived.set(name, slot);
    }
    return slot;
  }
}

interface PromiseWithSettle {
  promise: Promise<string>;
  settle(text: string): void;
  fail(error: Error): void;
}

function promiseWithSettle(): PromiseWithSettle {
  let settle!: (text: string) => void;
  let fail!: (error: Error) => void;
  const promise = new Promise<string>((resolve, reject) => {
    settle = resolve;
    fail = reject;
  });
  // Gives a rejection a handler from the start, so it cannot surface as an unhandled one. Whoever
  // awaits the promise still gets the error.
  promise.catch(() => undefined);
  return { promise, settle, fail };
}

/** Answers one window's calls. Calls of one member start in the order in which the page made them. */
export class Dispatcher {
  private readonly lanes = new Map<string, Promise<unknown>>();

  constructor(
    private readonly page: OpenPage,
    private readonly operations: Map<string, Operation>,
    private readonly parcels: Parcels,
    private readonly deliveries: Deliveries,
  ) {}

  handle(frame: PageFrame): void {
    if ("bye" in frame) {
      void this.page.leave();
      return;
    }
    const { id, member } = frame;
    const operation = this.operations.get(member);
    if (!operation) {
      this.page.send({ id, failure: `This host does not offer "${member}".` });
      return;
    }
    // Values that are already here start at once while the member has no lane. Once a lane exists
    // even a small call queues, or it would overtake an earlier one whose arguments are still
    // arriving.
    if ("values" in frame && !this.lanes.has(member)) {
      void this.answer(id, () => operation(...frame.values));
      return;
    }
    const values = "values" in frame ? Promise.resolve(frame.values) : this.deliveries.receive(frame.parcel);
    const before = this.lanes.get(member) ?? Promise.resolve();
    const started = before.then(async () => {
      // A failed delivery becomes a plain value here. A rejection would run down the lane, and the
      // calls queued behind it would never be answered.
      const received = await values.catch((error: unknown) => error as Error);
      // Not awaited, because the lane orders starts and not ends: a call that takes ten seconds
      // does not hold back the next one.
      void this.answer(id, () => {
        if (received instanceof Error) throw received;
        return operation(...received);
      });
    });
    this.lanes.set(member, started);
    void started.then(() => {
      // Only the newest link removes the lane. If an earlier one did, a new call could pass those
      // still queued.
      if (this.lanes.get(member) === started) this.lanes.delete(member);
    });
  }

  private async answer(id: number, work: () => unknown): Promise<void> {
    let frame: HostFrame;
    try {
      const value = await work();
      // An operation that returns nothing answers null, since JSON has no undefined. A value that
      // cannot be turned into JSON throws inside the try and becomes a failure frame.
      const text = value instanceof JsonText ? value.text : JSON.stringify(value ?? null);
      if (text.length > LARGEST_FRAME) frame = { id, parcel: this.parcels.put(text) };
      else frame = { id, value: value instanceof JsonText ? JSON.parse(String(text)) : (value ?? null) };
    } catch (error) {
      frame = { id, failure: error instanceof Error ? error.message : String(error) };
    }
    this.page.send(frame);
  }
}
