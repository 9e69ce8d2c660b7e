// How messages look on the wire: to and from the logic server, and to the login server. The stand-in servers share it.
#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "engine/net/bytes.h"

// Texts carry a 2-byte length. A zero takes two bytes, and characters beyond 16 bits six: each half by itself.
class Client2ServerWriteBytes : public ByteWriter {
 public:
  // False, with nothing written, when the text takes more than 65535 bytes.
  bool WriteUTF(std::string_view text);
  // At least 8 bytes: short messages are filled with zeros.
  Bytes AllBytes() &&;
};
class Server2ClientReadBytes : public ByteReader {
 public:
  using ByteReader::ByteReader;
  std::optional<std::string> readUTF();  // nothing when it is malformed
};

class Frames {
 public:
  // A request: its length, 8, the command, the JSON text. Nothing when the text is too long for it.
  static std::optional<Bytes> Request(int command, std::string_view json);
  // The same behind a session ("@..."), and a route by which it finds its server.
  static std::optional<Bytes> Login(std::string_view session, std::string_view route, int command,
                                    std::string_view json);
  static Bytes Answer(int command, std::string_view json);

  // "11:2": by command and sub-operation a reply finds its request.
  static std::string Key(int command, std::string_view tp) { return std::to_string(command).append(":").append(tp); }

  static constexpr size_t MaxAnswer = 102400;
};

// Cuts what the logic server sends into messages.
class AnswerStream {
 public:
  struct Message {
    int command;
    std::string json;
  };
  void Add(const Bytes& bytes) { held.insert(held.end(), bytes.begin(), bytes.end()); }
  std::optional<Message> Next();
  bool Broken() const { return broken; }  // a length that can't be: nothing after it makes sense

 private:
  Bytes held;
  size_t position = 0;
  bool broken = false;
};

// Cuts what a client sends.
class RequestStream {
 public:
  struct Message {
    std::string session, route;  // only of a login
    int command;
    std::string json;
  };
  void Add(const Bytes& bytes) { held.insert(held.end(), bytes.begin(), bytes.end()); }
  std::optional<Message> Next();
  bool Broken() const { return broken; }

 private:
  Bytes held;
  bool broken = false;
};
