import { createHash, createHmac, timingSafeEqual } from "node:crypto";
import type { IncomingMessage } from "node:http";
import type { Home } from "../home";

/** Any web page can reach a loopback port, so every request shows where it comes from and who sent it. */
export class Guard {
  constructor(
    private readonly home: Home,
    private readonly port: () => number,
  ) {}

  get cookieName(): string {
    return `quillmar-${this.port()}`;
  }

  /** Why a request is refused, or null. */
  refusal(request: IncomingMessage): string | null {
    return this.foreignHost(request) ?? this.foreignOrigin(request) ?? this.missingSecret(request);
  }

  /** A name that resolves to this computer would let another site read answers as its own. */
  foreignHost(request: IncomingMessage): string | null {
    const own = ["127.0.0.1", "localhost", "[::1]"].map((name) => `${name}:${this.port()}`);
    return own.includes(request.headers.host ?? "") ? null : "a foreign Host name";
  }

  private foreignOrigin(request: IncomingMessage): string | null {
    const origin = request.headers.origin;
    if (origin === undefined)
      return request.headers["sec-fetch-site"] === "cross-site" ? "another site" : null;
    return origin === `http://${request.headers.host}` ? null : "a foreign Origin";
  }

  private missingSecret(request: IncomingMessage): string | null {
    const cookies = (request.headers.cookie ?? "").split(/;\s*/);
    const own = cookies.find((cookie) => cookie.startsWith(`${this.cookieName}=`));
    return own && same(own.slice(this.cookieName.length + 1), this.home.secret) ? null : "a wrong secret";
  }

  opens(secret: string): boolean {
    return same(secret, this.home.secret);
  }
}

/** Compares without telling by the time it takes how much was right. */
export function same(given: string, expected: string): boolean {
  const digest = (text: string): Buffer => createHash("sha256").update(text).digest();
  return timingSafeEqual(digest(given), digest(expected));
}

/** Shows that a host holds the same secret without sending it: another program may have taken the port. */
export function proofOf(secret: string, challenge: string): string {
  return createHmac("sha256", secret).update(challenge).digest("hex");
}
