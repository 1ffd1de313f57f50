export interface StarPortInfo {
  portName: string
  modelName: string
}

/** The printer to take when staff haven't picked one: by Bluetooth, else on the network, else any. */
export const choosePort = (ports: StarPortInfo[]): StarPortInfo | undefined =>
  ports.find(({ portName }) => portName.startsWith('BT:')) ??
  ports.find(({ portName }) => portName.startsWith('TCP:')) ??
  ports[0]
