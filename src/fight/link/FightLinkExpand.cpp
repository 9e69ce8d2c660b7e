/*
 * Turns a request into bytes and hands them to the channel in use. SendExpand checks and fills the
 * request; its message is then wrapped, serialized, compressed if long, framed and written, all
 * within the one call. TCP and UDP messages differ in their wrapping and share the path from there
 * until the last write.
 */
#include "fight/link/FightLinkExpand.h"

#include <zlib.h>

#include "engine/base/log.h"
#include "engine/net/bytes.h"

namespace {

enum Header : uint8_t { Encrypted = 1, Compressed = 2, Tunnelled = 4, Long = 8 };

Bytes Compress(const Bytes& plain) {
  // The buffer starts at zlib's worst case, and compress overwrites size with the length really
  // used.
  uLongf size = compressBound(plain.size());
  Bytes packed(size);
  if (compress(packed.data(), &size, plain.data(), plain.size()) != Z_OK)
    throw FightLinkExpand::CodecError("Message can't be compressed");
  packed.resize(size);
  return packed;
}

std::string Dump(const GameObject& object) {
  Bytes bytes;
  object.WriteTo(bytes);
  return Hex(bytes);
}

}  // namespace

void FightLinkExpand::SendExpand(Client& client, Request request) {
  if (!client.sockets.isConnected) return LogWarning("You are not connected. Request cannot be sent: {}", request.name);
  // The exchange sets isJoining while it reads the old value, so a second request to join is
  // dropped silently as long as the flag stands.
  if (request.joinsRoom && std::exchange(client.isJoining, true)) return;
  try {
    if (request.validate) request.validate(client);
    if (request.execute) request.execute(client, request.message);
    SendExpand(client.sockets, request.message);
  } catch (const ValidationError& fault) {
    std::string text = fault.what();
    for (const std::string& error : fault.errors) text += "\t" + error + "\n";
    LogWarning("{}", text);
  } catch (const CodecError& fault) {
    LogWarning("{}", std::string_view(fault.what()));
  }
}

void FightLinkExpand::SendExpand(SocketLayer& sockets, const Message& message) {
  OnPacketWriteExpand(sockets, message);
}

void FightLinkExpand::OnPacketWriteExpand(SocketLayer& sockets, const Message& message) {
  if (sockets.isDebug) LogInfo("Writing message {}", Dump(*message.content));
  Bytes packet;
  (message.isUdp ? PrepareUDPPacketExpand(sockets, message) : PrepareTCPPacketExpand(message)).WriteTo(packet);
  OnDataWriteExpand(sockets, message, std::move(packet));
}

GameObject FightLinkExpand::PrepareTCPPacketExpand(const Message& message) {
  return GameObject()
      .Put(CONTROLLER_ID, message.targetController)
      .Put(ACTION_ID, message.id)
      .Put(PARAM_ID, message.content);
}

// The packet number is taken before the size is checked, so a message that turns out too big still
// uses one up.
GameObject FightLinkExpand::PrepareUDPPacketExpand(SocketLayer& sockets, const Message& message) {
  return GameObject()
      .Put(CONTROLLER_ID, message.targetController)
      .Put(USER_ID, sockets.userId)
      .Put(UDP_PACKET_ID, sockets.nextUdpPacket++)
      .Put(PARAM_ID, message.content);
}

// A byte that says how, the length, and the packet.
void FightLinkExpand::OnDataWriteExpand(const SocketLayer& sockets, const Message& message, Bytes packet) {
  // The threshold looks at the plain size, the limit below at what is left after packing: by
  // default 1024 bytes stay plain, 1025 get compressed, and 100000 pass if they shrink to 65536 or
  // less.
  const bool isCompressed = packet.size() > sockets.compressionThreshold;
  if (isCompressed) packet = Compress(packet);
  if (packet.size() > sockets.maxMessageSize)
    throw CodecError(
        Format("Message size is too big: {}, the server limit is: {}", packet.size(), sockets.maxMessageSize));
  // Two bytes of length reach to 65535; from 65536 on it takes four, and the Long bit tells the
  // reader so.
  const bool isLong = packet.size() > UINT16_MAX;
  ByteWriter whole;
  whole.U8(static_cast<uint8_t>((message.isEncrypted ? Encrypted : 0) | (isCompressed ? Compressed : 0) |
                                (sockets.tunnel ? Tunnelled : 0) | (isLong ? Long : 0)));
  // Highest byte first: 300 is written as 1, 44.
  for (size_t i = isLong ? INT_BYTE_SIZE : SHORT_BYTE_SIZE; i-- > 0;)
    whole.U8(static_cast<uint8_t>(packet.size() >> 8 * i));
  whole.Raw(packet);
  // A tunnel takes the packet whatever isConnected and isUdp say.
  if (sockets.tunnel) return sockets.tunnel(whole.bytes);
  if (sockets.isConnected) message.isUdp ? WriteUDPExpand(sockets, whole.bytes) : WriteTCPExpand(sockets, whole.bytes);
}

void FightLinkExpand::WriteTCPExpand(const SocketLayer& sockets, const Bytes& packet) {
  sockets.tcp(packet);
  if (sockets.isDebug) LogInfo("Data written: {}", Hex(packet));
}

void FightLinkExpand::WriteUDPExpand(const SocketLayer& sockets, const Bytes& packet) { sockets.udp(packet); }
