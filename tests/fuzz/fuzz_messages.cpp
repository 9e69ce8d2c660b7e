// What comes from a socket, read as the client and the stand-in servers read it. The first byte says as what.
#include <cstdlib>

#include "engine/base/json.h"
#include "fight/link/InFightMessages.h"
#include "fight/link/MightDownProtocol.h"
#include "fight/skills/SkillMessage.h"
#include "host/Room.h"
#include "host/ServedFight.h"
#include "net/Frames.h"

namespace {

void Expect(bool fact) {
  if (!fact) abort();
}

// A JSON text that was read is written so that it reads the same.
void ReadJson(std::string_view text) {
  auto json = Json::Parse(text);
  if (!json) return;
  auto written = json->Text();
  auto again = Json::Parse(written);
  Expect(again && again->Text() == written);
  for (auto& item : *json) {
    item.Int();
    item.Number();
    item.String();
  }
}

// The bytes arrive in two pieces; where they are cut makes no difference.
template <class Stream>
void ReadStream(const Bytes& bytes, size_t cut) {
  auto read = [](Stream& stream, std::vector<std::pair<int, std::string>>& messages) {
    while (auto message = stream.Next()) messages.emplace_back(message->command, message->json);
  };
  std::vector<std::pair<int, std::string>> whole, pieces;
  Stream one, two;
  one.Add(bytes);
  read(one, whole);
  cut = std::min(cut, bytes.size());
  two.Add(Bytes(bytes.begin(), bytes.begin() + cut));
  read(two, pieces);
  two.Add(Bytes(bytes.begin() + cut, bytes.end()));
  read(two, pieces);
  Expect(whole == pieces && one.Broken() == two.Broken());
  for (auto& [command, json] : whole) ReadJson(json);
}

// Whatever a client tells of a fight, its server goes on and tells what the others can read.
void TellFight(const Bytes& bytes) {
  constexpr int Anna = 1001, RandomWeapons = 2;
  static host::ServedFight fight(12, RandomWeapons, Anna, {{Anna, 1}, {1002, 2}, {-5, 3}});
  MightUpProtocol record;
  if (!record.FromBytes(bytes)) return;
  ClientNews more{.t = 1};
  ByteReader reader(bytes);
  while (reader.Left() >= 2) more.harm.push_back(reader.I16());
  more.hp = more.harm;
  fight.SetOnline(Anna, true);
  fight.Take(Anna, record, more);
  fight.Step();
  Expect(MightDownProtocol().FromBytes(*fight.Picture(), FightStyle::随机武器));
}

}  // namespace

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
  if (size < 2) return 0;
  Bytes bytes(data + 2, data + size);
  switch (data[0] % 7) {
    case 0:
      ReadStream<AnswerStream>(bytes, data[1]);
      break;
    case 1:
      ReadStream<RequestStream>(bytes, data[1]);
      break;
    case 2:
      ReadJson({reinterpret_cast<const char*>(bytes.data()), bytes.size()});
      break;
    case 3: {
      Server2ClientReadBytes reader(bytes);
      while (!reader.Failed() && reader.Left()) {
        auto text = reader.readUTF();
        Client2ServerWriteBytes writer;
        if (text && writer.WriteUTF(*text)) Expect(Server2ClientReadBytes(writer.bytes).readUTF() == text);
      }
      break;
    }
    case 4:
      if (const GameObject::Ptr picture = GameObject::ReadFrom(bytes))
        MightDownProtocol().FromBytes(*picture, static_cast<FightStyle>(data[1] % 8));
      break;
    case 5:
      TellFight(bytes);
      break;
    case 6:
      if (const auto message = InFightMessages::Read(bytes))
        Expect(InFightMessages::Read(InFightMessages::WriteCmd(*message)) != nullptr);
      break;
  }
  return 0;
}
