import { fileAddress, filePathOf, oldFilePathOf } from "../../../bridge/rules/fileAddress";
import { bridge } from "../bridge/bridge";

/**
 * The address in today's form of a file that a document or a tab names. Addresses stored without
 * encoding are told apart by asking which file is there: "#", "?" and "%" may belong to its name.
 */
export async function existingAddress(address: string): Promise<string> {
  const exists = bridge().fileExists;
  if (!exists || (await exists(filePathOf(address)))) return address;
  const old = oldFilePathOf(address);
  return (await exists(old)) ? fileAddress(old) : address;
}
