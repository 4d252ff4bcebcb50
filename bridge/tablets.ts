import type { Remover, Outcome } from "./outcome";

/** The server for paired tablets, which the desktop page calls too. */
export interface PcBridgeStatus {
  success?: boolean;
  isRunning?: boolean;
  token: string;
  port: number;
  /** False: this computer only. */
  wifi?: boolean;
  url?: string;
  pairingUrl?: string;
  ip?: string;
  activeProjectDir?: string;
}

export interface PcBridgeBridge {
  pcBridgeGetStatus(): Promise<PcBridgeStatus>;
  /** This one and the next reject on failure. */
  pcBridgeSetWifi(on: boolean): Promise<PcBridgeStatus>;
  pcBridgeRotateToken(): Promise<PcBridgeStatus>;
  pcBridgeNetworkCheck(): Promise<{
    supported: boolean;
    blocked?: boolean;
    network?: string;
    category?: string;
    reason?: string;
    error?: string;
  }>;
  pcBridgeAllowNetwork(): Promise<{ ok: boolean; cancelled?: boolean; error?: string }>;
}

export interface SnipBridge {
  /** A picture of a part of the window, in CSS pixels. */
  snipCapture(box: {
    x: number;
    y: number;
    width: number;
    height: number;
  }): Promise<Outcome<{ dataUrl: string; ocrDataUrl?: string }>>;
  onSnipActivate(callback: () => void): Remover;
  snipRecognize(request: { imageBase64: string }): Promise<
    Outcome<{
      data: {
        isMixed?: boolean;
        semanticBlocks?: { latex?: string; text?: string; confidence?: number }[];
        latex?: string;
        text?: string;
        confidence?: number;
      };
    }>
  >;
  snipCopyImage(dataUrl: string): Promise<Outcome>;
  snipAsk(request: {
    imageBase64: string;
    question: string;
    transcript?: string;
  }): Promise<Outcome<{ text: string }>>;
}
