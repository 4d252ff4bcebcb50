export interface AppDataBridge {
  /** Null when nothing is stored under the key; rejects when the stored value cannot be read. */
  loadAppData(key: string): Promise<unknown>;
  /** True once written. Writes to one key keep their order. */
  saveAppData(key: string, value: unknown): Promise<boolean>;
}
