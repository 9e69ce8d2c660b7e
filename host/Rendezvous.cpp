/*
 * Answers the UDP packets of clients that look for each other. One read is outstanding at a time:
 * its handler decodes the packet, gives it to the Take for its type and starts the next read. The
 * sender's address goes into from before that, so a Take checks and answers whoever sent the
 * packet in hand.
 */
#include "host/Rendezvous.h"

namespace host {

Rendezvous::Rendezvous(asio::io_context& loop, const Endpoint& here, std::function<bool(const LoginMessage&)> knows)
    : packets(loop, here), knows(std::move(knows)) {
  packets.non_blocking(true);
  Read();
}

void Rendezvous::Read() {
  packets.async_receive_from(asio::buffer(buffer), sender, [this](const asio::error_code& fault, size_t size) {
    // The abort comes when the socket is closed, perhaps with the object already gone, so no
    // member may be touched before this check.
    if (fault == asio::error::operation_aborted) return;
    from = {sender.address().to_string(), sender.port()};
    if (const auto message = fault ? std::nullopt : FormatterHelper::Deserialize(std::span(buffer).first(size)))
      std::visit([this](const auto& known) { Take(known); }, *message);
    Read();
  });
}

void Rendezvous::Send(const FormatterHelper::Object& message, const NetPoint& to) {
  asio::error_code lost;  // as packets are
  const Endpoint address(asio::ip::make_address(to.address, lost), static_cast<uint16_t>(to.port));
  packets.send_to(asio::buffer(FormatterHelper::Serialize(message)), address, 0, lost);
}

// Nobody speaks for somebody else.
bool Rendezvous::IsHere(const CSMessage& message) const {
  const User* const user = users.Find(message.userName);
  return user && user->netPoint == from;
}

void Rendezvous::Take(const LoginMessage& message) {
  if (!knows(message)) return;
  // Removed first, so that a second login replaces the address of the first.
  users.Remove(message.userName);
  users.Add({message.userName, from});
}

void Rendezvous::Take(const LogoutMessage& message) {
  if (IsHere(message)) users.Remove(message.userName);
}

void Rendezvous::Take(const GetUsersMessage& message) {
  if (IsHere(message)) Send(GetUsersResponseMessage(users), from);
}

void Rendezvous::Take(const TranslateMessage& message) {
  const User* const called = IsHere(message) ? users.Find(message.toUserName) : nullptr;
  if (called) Send(SomeOneCallYouMessage(from), called->netPoint);
}

}  // namespace host
