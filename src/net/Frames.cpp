#include "net/Frames.h"

#include "engine/base/text.h"

namespace {

constexpr uint8_t RequestMark = 8, LoginFlag = 0x80;
constexpr size_t ShortestBody = 8, LongestBody = 0xffff;
constexpr size_t AnswerHead = 5, AnswerRest = 6;  // up to and with the length; between it and the text

void PutUnit(Bytes& bytes, uint32_t unit) {
  if (unit >= 1 && unit <= 0x7f) {
    bytes.push_back(static_cast<uint8_t>(unit));
  } else if (unit <= 0x7ff) {
    bytes.push_back(static_cast<uint8_t>(0xc0 | unit >> 6));
    bytes.push_back(static_cast<uint8_t>(0x80 | (unit & 0x3f)));
  } else {
    bytes.push_back(static_cast<uint8_t>(0xe0 | unit >> 12));
    bytes.push_back(static_cast<uint8_t>(0x80 | (unit >> 6 & 0x3f)));
    bytes.push_back(static_cast<uint8_t>(0x80 | (unit & 0x3f)));
  }
}

Bytes ToModifiedUtf8(std::string_view text) {
  Bytes bytes;
  bytes.reserve(text.size());
  for (const char32_t character : ToCodepoints(text)) {
    if (character <= 0xffff) {
      PutUnit(bytes, character);
    } else {
      PutUnit(bytes, 0xd800 + ((character - 0x10000) >> 10));
      PutUnit(bytes, 0xdc00 + ((character - 0x10000) & 0x3ff));
    }
  }
  return bytes;
}

std::optional<std::string> FromModifiedUtf8(std::span<const uint8_t> bytes) {
  std::u32string units;
  for (size_t i = 0; i < bytes.size();) {
    const uint8_t lead = bytes[i++];
    const int more = lead < 0x80 ? 0 : lead >> 5 == 6 ? 1 : lead >> 4 == 14 ? 2 : -1;
    if (more < 0 || i + static_cast<size_t>(more) > bytes.size()) return {};
    uint32_t unit = more == 0 ? lead : more == 1 ? lead & 0x1f : lead & 0x0f;
    for (int k = 0; k < more; ++k, ++i) {
      if (bytes[i] >> 6 != 2) return {};
      unit = unit << 6 | (bytes[i] & 0x3f);
    }
    const bool second = unit >= 0xdc00 && unit <= 0xdfff;
    if (second && !units.empty() && units.back() >= 0xd800 && units.back() <= 0xdbff)
      units.back() = 0x10000 + ((units.back() - 0xd800) << 10) + (unit - 0xdc00);
    else
      units.push_back(unit);
  }
  for (char32_t& unit : units)
    if (unit >= 0xd800 && unit <= 0xdfff) unit = 0xfffd;  // half a character
  return FromCodepoints(units);
}

// Length, mark, command and text.
std::optional<Bytes> Body(int command, std::string_view json) {
  Client2ServerWriteBytes body;
  body.U8(RequestMark);
  body.I16(static_cast<int16_t>(command));
  if (!body.WriteUTF(json)) return {};
  Bytes bytes = std::move(body).AllBytes();
  if (bytes.size() > LongestBody) return {};
  return bytes;
}

}  // namespace

bool Client2ServerWriteBytes::WriteUTF(std::string_view text) {
  const Bytes encoded = ToModifiedUtf8(text);
  if (encoded.size() > LongestBody) return false;
  I16(static_cast<int16_t>(encoded.size()));
  Raw(encoded);
  return true;
}

Bytes Client2ServerWriteBytes::AllBytes() && {
  if (bytes.size() < ShortestBody) bytes.resize(ShortestBody);
  return std::move(bytes);
}

std::optional<std::string> Server2ClientReadBytes::readUTF() {
  const size_t size = U16();
  const std::span<const uint8_t> text = Raw(size);
  if (Failed()) return {};
  return FromModifiedUtf8(text);
}

std::optional<Bytes> Frames::Request(int command, std::string_view json) {
  const std::optional<Bytes> body = Body(command, json);
  if (!body) return {};
  Client2ServerWriteBytes frame;
  frame.I16(static_cast<int16_t>(body->size()));
  frame.Raw(*body);
  return std::move(frame.bytes);
}

std::optional<Bytes> Frames::Login(std::string_view session, std::string_view route, int command,
                                   std::string_view json) {
  const std::optional<Bytes> request = Request(command, json);
  Client2ServerWriteBytes frame;
  if (!request || !frame.WriteUTF(session)) return {};
  frame.U8(LoginFlag);
  if (!frame.WriteUTF(route)) return {};
  frame.Raw(*request);
  return std::move(frame.bytes);
}

Bytes Frames::Answer(int command, std::string_view json) {
  ByteWriter frame;
  frame.U8(0);
  frame.I32(static_cast<int32_t>(json.size() + AnswerRest));
  frame.I16(0);
  frame.I16(static_cast<int16_t>(command));
  frame.I16(0);
  frame.Raw(json);
  return std::move(frame.bytes);
}

std::optional<AnswerStream::Message> AnswerStream::Next() {
  const std::span<const uint8_t> bytes = std::span(held).subspan(position);
  if (!broken && bytes.size() >= AnswerHead) {
    ByteReader head(bytes);
    head.U8();
    const int64_t length = head.I32();
    broken = length < static_cast<int64_t>(AnswerRest) || length + AnswerHead > Frames::MaxAnswer;
    const size_t whole = AnswerHead + static_cast<size_t>(length);
    if (!broken && bytes.size() >= whole) {
      head.I16();
      const int command = head.I16();
      position += whole;
      return Message{
          command, std::string(bytes.begin() + AnswerHead + AnswerRest, bytes.begin() + static_cast<ptrdiff_t>(whole))};
    }
  }
  held.erase(held.begin(), held.begin() + static_cast<ptrdiff_t>(position));
  position = 0;
  return {};
}

std::optional<RequestStream::Message> RequestStream::Next() {
  if (broken || held.size() < 3) return {};
  Message message;
  Server2ClientReadBytes reader(held);
  if (held[2] == '@') {
    const auto session = reader.readUTF();
    const uint8_t flag = reader.U8();
    const auto route = reader.readUTF();
    if (reader.Failed()) return {};
    if (!session || !route || flag != LoginFlag) return broken = true, std::nullopt;
    message.session = session->substr(1);
    message.route = *route;
  }
  const size_t length = reader.U16();
  if (reader.Failed() || reader.Left() < length) return {};
  const size_t end = reader.Position() + length;
  const uint8_t mark = reader.U8();
  message.command = reader.I16();
  const auto json = reader.readUTF();
  if (mark != RequestMark || !json || reader.Position() > end) return broken = true, std::nullopt;
  message.json = *json;
  held.erase(held.begin(), held.begin() + static_cast<ptrdiff_t>(end));
  return message;
}
