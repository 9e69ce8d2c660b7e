// What strangers could send, and what once did harm: a row each.
#include <zip.h>

#include "core/LiveForEver.h"
#include "data/GameCache.h"
#include "engine/anim/clip.h"
#include "engine/assets/bundle.h"
#include "engine/assets/files.h"
#include "engine/assets/templates.h"
#include "engine/audio/audio.h"
#include "engine/base/json.h"
#include "engine/base/text.h"
#include "engine/nav/nav.h"
#include "engine/net/bytes.h"
#include "engine/net/game_link.h"
#include "engine/net/sockets.h"
#include "engine/net/web.h"
#include "engine/render/texture.h"
#include "engine/ui/widgets.h"
#include "modes/usermaps/UGCData.h"
#include "net/LoginData.h"
#include "places.h"
#include "tests/net/GuestTest.h"
#include "tests/net/OtherPlayer.h"

namespace {

using namespace std::string_literals;
using namespace std::string_view_literals;

// Takes the length from the view. A plain literal becomes a view that ends at its first zero byte,
// so the callers with zeros in the middle pass sv literals.
Bytes Raw(std::string_view text) { return {text.begin(), text.end()}; }

// Has no limit of time of its own: it relies on a request being done at some time, whether it
// succeeded or failed. Callers then ask Ok, Status or Error of what it returns.
WebRequest Wait(WebRequest request) {
  while (!request.Done()) std::this_thread::yield();
  return request;
}

// A walking mesh that claims fifty times its polygons, with the right sum of its bytes.
std::vector<uint8_t> FalseMesh() {
  std::vector<uint8_t> bytes = NavMesh::Bake({Vec3(0), Vec3(0, 0, 9), Vec3(9, 0, 9)}, {0, 1, 2});
  // The mesh has to load as it was baked, or the refusal of the changed one would prove nothing.
  EXPECT_TRUE(NavMesh::Load(bytes));
  constexpr size_t Polygons = 24, Sum = 4;
  // Changes one byte only, so the product has to stay below 256: with up to 5 polygons it does, as
  // 5 * 50 = 250. The data keeps its size, and so holds far less than it claims.
  bytes[Polygons] *= 50;
  // An FNV-1a hash whose start differs by the ^ 1, over all bytes but the last four, where the sum
  // itself is kept. It has to be made after the change above, or the mesh would be refused for its
  // sum and the claim never be looked at.
  uint32_t sum = 2166136261u ^ 1;
  for (size_t i = 0; i + Sum < bytes.size(); ++i) sum = (sum ^ bytes[i]) * 16777619u;
  std::memcpy(&bytes[bytes.size() - Sum], &sum, Sum);
  return bytes;
}

// An object as it is sent: the number of members, then for each the length of its name, the name
// and one more byte. The names run from "000000" to "065534", so that no member takes the place of
// another. That is 2 + 65,535 * 9 = 589,817 bytes.
Bytes ManyMembers() {
  ByteWriter writer;
  writer.I16(-1);  // 65,535
  for (int i = 0; i < 65535; ++i) {
    writer.I16(6);
    writer.Raw(Format("{:06}", i));
    writer.U8(0);
  }
  return writer.bytes;
}

// Plain samples, so many a second.
Bytes Wav(uint32_t rate, uint32_t size) {
  Bytes wav;
  const auto word = [&](std::string_view text) { wav.insert(wav.end(), text.begin(), text.end()); };
  // Puts the low byte first, as WAV files have it: number(16, 4) adds 16, 0, 0, 0.
  const auto number = [&](uint32_t value, int bytes) {
    for (int i = 0; i < bytes; ++i) wav.push_back(static_cast<uint8_t>(value >> (8 * i)));
  };
  // The commas keep the parts in order. The first size counts all that follows it: 4 bytes for
  // WAVE, 24 for the format, 8 for the head of the data, which makes 36, and then the samples.
  word("RIFF"), number(36 + size, 4), word("WAVEfmt "), number(16, 4), number(1, 2), number(1, 2);
  // With one channel and 8 bits a sample is one byte. So the rate stands here twice, as samples
  // and as bytes a second, and size is also the number of samples.
  number(rate, 4), number(rate, 4), number(1, 2), number(8, 2), word("data"), number(size, 4);
  // 128 is silence, since samples of 8 bits have no sign.
  wav.resize(wav.size() + size, 128);
  return wav;
}

class Hostile : public ClientTest {
 protected:
  // What "tp" can be in a request of the command Room; Create is 2, as it follows AllRooms. The
  // enum has no class, so that its values go into Json::Of as plain numbers.
  enum { AllRooms = 1, Create, Leave = 5, Start = 9, Settings = 12 };
  static constexpr int Room = 11;
};

// Each case hands one thing to the code that reads or writes it, and tells whether it was taken;
// none may be. The cases with files try several ways from the data folder to a neighbour of it,
// which has to be empty at the end. Some things that are only just allowed follow, so that a
// reader that refuses everything fails too.
TEST_F(Hostile, InputIsRefused) {
  // This path begins with the whole path of the data folder. Whoever compares only the beginnings,
  // without the slash behind them, takes it for a place inside.
  const std::string outside = Files::Data() + "-outside";
  std::filesystem::create_directories(outside);
  std::filesystem::create_directories(Files::Data());
  std::filesystem::create_directory_symlink(outside, Files::Data() + "/link");
  // The source for the move and the download below. It has to exist, so that they are refused for
  // where they lead and not for a missing file.
  Files::Write(Files::Data() + "/a", "a");
  const std::string file = "file://" + Files::Data() + "/a";
  const auto picture = [](const Bytes& bytes) { return Texture::Decode(bytes) != nullptr; };
  const auto sound = [](const Bytes& bytes) { return Sound::Decode(bytes) != nullptr; };
  const struct {
    const char* what;
    std::function<bool()> taken;
  } cases[] = {
      {"a GIF that ended the client",
       [&] {
         return picture(
             *FromBase64("R0lGODlhABYAAAABACwAAAAAFAAWAAACK4yPqcuMHs3iSViK7MVBb+p9TihKZEQ6jSn2wiHXeXRd"
                         "grl+H20PZBQAADs="));
       }},
      {"a PNG with a long side", [&] { return picture(Texture::Make(4097, 1)->EncodePng()); }},
      {"a JPEG with a long side", [&] { return picture(Texture::Make(1, 4097)->EncodeJpeg(50)); }},
      {"a JPEG that ends in its head", [&] { return picture({0xFF, 0xD8, 0xFF, 0xE0, 0, 16, 'J', 'F'}); }},
      {"a drawing from elsewhere",
       [&] { return picture(Raw("<svg width='9' height='9'><path d='M0 0h9v9'/></svg>")); }},
      {"a tune for synthesizers", [&] { return sound(Raw("MThd\0\0\0\6\0\0\0\1\0\x60MTrk\0\0\0\4\0\xff\x2f\0"sv)); }},
      {"a WAV that claims 2 GB",
       [&] {
         return sound(
             Raw("RIFF\xff\xff\xff\x7fWAVEfmt \x10\0\0\0\1\0\1\0\x40\x1f\0\0\x40\x1f\0\0\1\0\x08\0"
                 "data\0\xff\xff\x7f\x80\x80"sv));
       }},
      {"a WAV of one sample a second", [&] { return sound(Wav(1, 100000)); }},
      {"an OGG that ends in its head", [&] { return sound(Raw("OggS\1vorbis"sv)); }},
      {"a walking mesh that lies", [] { return NavMesh::Load(FalseMesh()) != nullptr; }},
      {"an object of 65,535 members", [] { return GameObject::ReadFrom(ManyMembers()) != nullptr; }},
      {"a file outside", [&] { return Files::Write(outside + "/a", "a"); }},
      {"a file outside, from inside",
       [&] {
         // Begins in the data folder, goes up by ".." and down into the neighbour: for a folder
         // "x" that is "x/../x-outside/a".
         return Files::Write(Format("{}/../{}/a", Files::Data(), std::filesystem::path(outside).filename().string()),
                             "a");
       }},
      {"a file outside, through a link", [&] { return Files::Write(Files::Data() + "/link/a", "a"); }},
      {"a file moved outside", [&] { return Files::Move(Files::Data() + "/a", outside + "/a"); }},
      {"a download to outside", [&] { return Wait(WebRequest::Get(file, {.toFile = outside + "/a"})).Ok(); }},
  };
  for (const auto& hostile : cases) EXPECT_FALSE(hostile.taken()) << hostile.what;
  // A writer could say no and have written all the same, so the folder itself is looked at as
  // well.
  EXPECT_TRUE(std::filesystem::is_empty(outside));
  std::filesystem::remove_all(outside);
  // The counterparts: a side of 4096 is taken where 4097 above is not, and so is a tenth of a
  // second of sound, 800 samples at 8000 a second.
  EXPECT_TRUE(Texture::Decode(Texture::Make(4096, 1)->EncodeJpeg(50)));
  EXPECT_TRUE(sound(Wav(8000, 800)));

  // The name "7" comes twice, first with 0 and at the very end with 7. The later value counts, but
  // in the place of the first: Members()[7] has to give 7.
  std::string many = "{";
  for (int i = 0; i < 100000; ++i) many += Format("\"{}\":0,", i);
  // This clock counts the processor time of the process, so a busy machine doesn't spoil the
  // measure. Comparing each new name with all before it would take about 5,000,000,000 comparisons
  // for 100,000 names, and the limit is there to notice that.
  const std::clock_t start = std::clock();
  EXPECT_EQ(Json::Parse(many + "\"7\":7}")->Members()[7].second.Int(), 7);
  EXPECT_LT(std::clock() - start, 5 * CLOCKS_PER_SEC);
  TakeLog();
}

// What a bundle can hold by mistake as well: it ends in a line of the log.
TEST_F(Hostile, ContentThatHasNoEnd) {
  const std::string file = Files::Data() + "/own.rs", itself = "<override of='itself'/>";
  std::filesystem::create_directories(Files::Data());
  zip_t* const archive = zip_open(file.c_str(), ZIP_CREATE | ZIP_TRUNCATE, nullptr);
  ASSERT_TRUE(archive);
  // The 0 for the source says that the archive doesn't own the text and won't free it. The text is
  // read only when the archive is closed, so it has to live until then.
  zip_file_add(archive, "itself.xml", zip_source_buffer(archive, itself.data(), itself.size(), 0), 0);
  // Only this writes the file, so the bundle can't be opened before it.
  ASSERT_EQ(zip_close(archive), 0);
  std::string deep;
  for (int i = 0; i < 20000; ++i) deep += "<object>";
  for (int i = 0; i < 20000; ++i) deep += "</object>";
  // The counts multiply: 2,000,000,000 times 2,000,000,000 would be 4 * 10^18 rows from a text of
  // one line.
  const std::string wide = "<object><repeat count='2000000000'><repeat count='2000000000'/></repeat></object>";
  const struct {
    const char* what;
    std::function<void()> read;
  } cases[] = {
      {"a controller that changes itself", [&] { Bundle::Open(file)->Load<AnimController>("itself"); }},
      {"a clip of thirty years",
       [] { AnimClip::Parse("<clip seconds='1e9'><node name='a' move='0 1'/></clip>", "a"); }},
      {"twenty thousand nodes in each other", [&] { Templates::Parse(deep, "deep", nullptr); }},
      {"a row without end", [&] { Templates::Parse(wide, "wide", nullptr); }},
  };
  const std::clock_t start = std::clock();
  // The log is asked after each case and not once at the end, so that a failure names the one that
  // said nothing. What the readers return doesn't matter here, only that they come back and tell.
  for (const auto& endless : cases) {
    endless.read();
    EXPECT_FALSE(TakeLog().empty()) << endless.what;
  }
  EXPECT_LT(std::clock() - start, 10 * CLOCKS_PER_SEC);
}

// Any page in a browser can send these to the servers beside the client.
TEST_F(Hostile, RequestsDontReachTheHost) {
  const std::string folder = Files::Data() + "/files";
  Files::Write(folder + "/x/a", "a");
  HostProcess host({"--files", folder});
  // The host has its folder at /res/Version26/, so "x/a" in it answers at /res/Version26/x/a. The
  // first three rows ask for the same file and differ in one header: a page's Origin or a strange
  // Host turns the 200 into 403. Folders give 404 instead of a list of what they hold.
  const struct {
    const char *path, *header, *value;
    int status;
  } cases[] = {
      {"/res/Version26/x/a", "Accept", "*/*", 200},
      {"/res/Version26/x/a", "Origin", "http://page.example", 403},
      {"/res/Version26/x/a", "Host", "page.example", 403},
      {"/res/Version26/x/", "Accept", "*/*", 404},
      {"/res/x/", "Accept", "*/*", 404},
      {"/res/x", "Accept", "*/*", 404},
      {"/passport.jsp", "Accept", "*/*", 200},
  };
  for (const auto& request : cases) {
    const WebRequest answer =
        Wait(WebRequest::Get(host.Address() + request.path, {.headers = {{request.header, request.value}}}));
    EXPECT_EQ(answer.Status(), request.status) << request.path << " " << request.value;
  }
}

// Whoever records much, or asks for what isn't there: the last recordings can be heard, whatever they are called.
TEST_F(Hostile, NewRecordingsStay) {
  constexpr int Most = 100;
  HostProcess host;
  // The names count down while the recordings go on: number 0 is called 500, number 100 is called
  // 400. Whoever took the highest name for the newest would throw away the wrong ones.
  const auto address = [&](int number) { return Format("{}/roomdata/{}", host.Address(), 500 - number); };
  // Runs from 0 to 100, which is one recording more than Most, so that one may have to go.
  for (int i = 0; i <= Most; ++i) {
    EXPECT_TRUE(Wait(WebRequest::Put(address(i), Raw("a"))).Ok()) << i;
    // Asks for the next recording before it is there. These questions must not count as
    // recordings, or they would push out real ones.
    EXPECT_EQ(Wait(WebRequest::Get(address(i + 1))).Status(), 404);
  }
  // The oldest, the middle and the newest of the last hundred. Number 0 isn't asked for, since it
  // may be gone.
  for (const int number : {1, Most / 2, Most}) EXPECT_TRUE(Wait(WebRequest::Get(address(number))).Ok()) << number;
}

// A player whose client says what it likes: nothing of others is his, and nothing comes from nothing.
TEST_F(Hostile, ABadClientGetsNothing) {
  // The commands for Ask that only this test needs; Room comes from the fixture.
  constexpr int User = 13, Results = 14, Turf = 17;
  std::filesystem::create_directories(Files::Data());
  HostProcess host({"--state", Files::Data() + "/state.db"});
  const auto isRefused = [](const Json& reply) { return reply["succ"].Int() <= 0; };

  // An account
  OtherPlayer victim(host, "victim", "right");
  // The s literals keep what stands behind a zero byte; a plain "victim\0x" would be just
  // "victim". Two of the names turn into the victim's own if they are cut at the zero or trimmed,
  // and the others hold signs that could part a list or a line, nothing at all, or 9000 letters.
  for (const std::string& name : {"victim\0x"s, "a\nb"s, "a;9;9"s, " victim"s, ""s, std::string(9000, 'a')})
    EXPECT_TRUE(isRefused(OtherPlayer::Enter(host, true, name, "wrong"))) << name;

  // Pay without a fight, or for one that was over at once
  OtherPlayer bad(host, "bad");
  // Claims a win in this room, and then asks for the rooms, so that the host has answered one more
  // question before it is checked whether "gexp" was heard.
  const auto tellsResult = [&](int room) {
    bad.Ask(Results, Json::Of({{"tp", 1}, {"grid", room}, {"cnt1", "9"}, {"cnt2", "1"}, {"info", "1,9,9,0,1,1,1,1"}}));
    bad.Ask(Room, Json::Of({{"tp", AllRooms}}));
    return bad.Hears("gexp");
  };
  // He has made no room yet, so none of these numbers can belong to a fight of his.
  for (const int room : {0, 1, 12, 99}) EXPECT_FALSE(tellsResult(room)) << room;
  bad.Does(Create);
  bad.Does(Start);
  // He alone has made a room so far, so the first in the list is his. The fight in it is real but
  // has only just begun, and a result at this moment must not pay either.
  const int own = bad.Ask(Room, Json::Of({{"tp", AllRooms}}))["list"][0]["grid"].Int();
  EXPECT_FALSE(tellsResult(own)) << "after no time";

  // Everybody's list of rooms, and a map that isn't there
  OtherPlayer other(host, "other");
  // He needs a room of his own first: the settings below are to be refused for what is in them,
  // not for want of a room.
  other.Does(Create);
  const std::string endless(9000, '\1');
  EXPECT_TRUE(isRefused(other.Ask(Room, Json::Of({{"tp", Settings}, {"roomName", endless}}))));
  EXPECT_TRUE(isRefused(other.Ask(Room, Json::Of({{"tp", Settings}, {"map", 99999}}))));
  // The endless name has 9000 characters, so a list of less than 5000 can't hold it.
  EXPECT_LT(victim.Ask(Room, Json::Of({{"tp", AllRooms}})).Text().size(), 5000u);
  EXPECT_TRUE(isRefused(other.Ask(User, Json::Of({{"tp", 3}, {"guide", endless}}))));

  // Another one's map
  const auto shares = [&](const std::string& session) {
    // Puts a map of the same name each time, so that only the session decides. The name is
    // escaped, as an address can't hold such a sign as it is.
    UserMap map;
    map.type = Turf;
    map.name = "塔";
    const std::string text = map.UGCDataListToString(),
                      address = host.Address() + "/ugc/" + EscapeQuery(map.name) + ".txt";
    return Wait(WebRequest::Put(address, Raw(text), {.headers = {{"Session", session}}})).Ok();
  };
  // The order matters. Without a session nothing is taken; then the victim is the first to share
  // the name, and it is his. The bad one is refused after that, and the owner can still change his
  // map.
  EXPECT_FALSE(shares("")) << "whoever that is";
  EXPECT_TRUE(shares(victim.session));
  EXPECT_FALSE(shares(bad.session));
  EXPECT_TRUE(shares(victim.session));
}

// What one fighter does only his own client tells.
TEST_F(Hostile, NobodySpeaksForOthers) {
  HostProcess host;
  OtherPlayer bad(host, "bad"), other(host, "other");
  const int port = bad.FightWith(other);
  // Link 0 belongs to the bad one, who speaks, and link 1 to the other, who listens.
  GameLink links[2];
  const OtherPlayer* const players[] = {&bad, &other};
  int ready = 0;
  for (int i = 0; i < 2; ++i) {
    links[i].loggedIn.Add(scope, [&](const GameObject::Ptr&) { ++ready; });
    links[i].Connect({"127.0.0.1", "1", "127.0.0.1", port, port});
    ASSERT_TRUE(RunUntil([&] { return links[i].Connected(); }));
    links[i].Login(std::to_string(players[i]->id), players[i]->session);
  }
  // Both have to be logged in before anything is told, or the other could miss it.
  ASSERT_TRUE(RunUntil([&] { return ready == 2; }));
  std::vector<int> heard;
  // The first four bytes of "m" are the id that tell puts there, so the list shows in whose name
  // the steps arrived.
  links[1].response.Add(scope, [&](const std::string& command, const GameObject::Ptr& told) {
    if (command == "f") heard.push_back(ByteReader(told->GetBytes("m")).I32());
  });
  const auto tell = [&](int fighter, int monstersOf) {
    ByteWriter steps;
    steps.I32(fighter), steps.I16(0);
    const auto told = std::make_shared<GameObject>();
    told->Put("m", steps.bytes).Put("i", std::vector<int16_t>{1}).Put("u", monstersOf);
    links[0].Request("d", told);
  };
  // The first claims the other's steps, the second his own steps but the other's monsters, and
  // only the third is about himself in both. It goes last: if the first were passed on, the
  // other's id would come before it in the list, and the check below would fail.
  tell(other.id, bad.id), tell(bad.id, other.id), tell(bad.id, bad.id);
  EXPECT_TRUE(RunUntil([&] { return !heard.empty(); }));
  EXPECT_THAT(heard, testing::ElementsAre(bad.id));
}

// Whatever one client asks for, the servers go on for all others.
TEST_F(Hostile, ABadClientKeepsNobodyFromPlaying) {
  constexpr int Login = 1, Team = 29, ByName = 70;
  HostProcess host;
  OtherPlayer bad(host, "bad"), other(host, "other");

  // He looks on at his own fight, in which nobody else is left.
  const int port = bad.FightWith(other);
  const Json room = bad.Ask(Room, Json::Of({{"tp", AllRooms}}))["list"][0]["grid"];
  other.Ask(Room, Json::Of({{"tp", Leave}}));
  EXPECT_EQ(bad.Ask(ByName, Json::Of({{"tp", "LookGameRoom"}, {"param", Json::Of({{"grid", room}})}}))["succ"], 0);

  // He asks for more than he can read, and for something else.
  const auto link = TcpSocket::Connect("127.0.0.1", host.logic);
  Bytes asks = *Frames::Login("@" + bad.session, "", Login, "{}");
  // Collects the frames behind the login, so that all 1103 go out with one Send. Nothing here
  // reads the answers, and the host has to close the link by itself.
  const auto ask = [&](int command, std::string_view text) {
    const Bytes frame = *Frames::Request(command, text);
    asks.insert(asks.end(), frame.begin(), frame.end());
  };
  for (int i = 0; i < 1100; ++i) ask(Login, "{}");
  ask(Team, R"({"tp":1})"), ask(Team, R"({"tp":4})");
  link->Send(asks);
  EXPECT_TRUE(RunUntil([&] { return link->State() == SocketState::Closed; }, 120));

  // He comes to the fight server, and says nothing.
  host.Rule("later", "hurry:20", -1);
  // Connects and sends not one byte. The server has to end this by itself too, within the time
  // that the wait allows.
  const auto silent = TcpSocket::Connect("127.0.0.1", port);
  EXPECT_TRUE(RunUntil([&] { return silent->State() == SocketState::Closed; }, 20));
  // The real question of this test: after all that, another player still gets his answer.
  EXPECT_EQ(other.Ask(Room, Json::Of({{"tp", AllRooms}}))["succ"], 1);
}

TEST_F(Hostile, NobodyReadsLoginsAlong) {
  LoginData servers;
  // The passport names no protocol and gets https. The resources name http, keep it, and get their
  // version behind it.
  ASSERT_TRUE(servers.SetLoginData(R"({"passport":"a/login","URL_RES":"http://b/"})", "https://c"));
  EXPECT_EQ(servers.LoginURL, "https://a/login");
  EXPECT_EQ(servers.ResURL, "http://b/Version26/");
  HostProcess host;
  WebRequest::RequireHttps();
  EXPECT_TRUE(Wait(WebRequest::Get(host.Address() + "/passport.jsp")).Ok()) << "on this machine";
  // This name begins like the address of this machine but is another one, and names in .invalid
  // never lead anywhere. So the error has to be about the protocol and not about a name that
  // wasn't found. The first letter is left out, as it may be large or small.
  EXPECT_THAT(Wait(WebRequest::Get("http://127.0.0.1.invalid/")).Error(), testing::HasSubstr("rotocol"));
}

// Servers that do harm from the first question on. The player comes in, and reads what he should know.
struct Harm {
  // Becomes the name of the test as well, so it has only letters and differs from row to row.
  const char* name;
  std::vector<std::pair<const char*, const char*>> rules;  // for the host, each of them once
  // What has to be on the screen at some time before the lobby, in whatever order.
  std::vector<std::string_view> reads;
  std::function<void(const std::string& folder)> spoil;  // the resources, after they were signed
  bool stays = false;                                    // at the login until he has read all
  // GoogleTest finds this by the type of its argument, and without it would show a row as bare
  // bytes.
  friend void PrintTo(const Harm& harm, std::ostream* out) { *out << harm.name; }
};

// Replaces the signed list and leaves the signature as it was, so the two no longer belong
// together.
void SpoilList(const std::string& folder) { Files::Write(folder + "/Version.txt", "UI/a.rs:1|:4000000000:00"sv); }
// Here the list stays as it was signed, and the files change: each held one letter and now holds
// five.
void SpoilFiles(const std::string& folder) {
  for (const char* name : {"a", "b", "c"}) Files::Write(folder + "/UI/" + name, "other"sv);
}
// The picture has the longest side that is still taken, so it is decoded: 64 MB at four bytes a
// pixel. All 2000 entries name it, and decoding it anew for each would take some 125 GB.
void FillNotice(const std::string& folder) {
  const int side = 4096;
  Files::Write(folder + "/Notice/a.png", Texture::Make(side, side)->EncodePng());
  std::string notice;
  for (int i = 0; i < 2000; ++i) notice += "1#周末大战&2#a.png\r\n";
  Files::Write(folder + "/Notice/notice.txt", notice);
}

constexpr std::string_view NoServer = "无法连接服务器", NoAnswer = "连接服务器失败", NotSafe = "更新未通过安全验证";
constexpr const char *Passport = "passport", *Endless = "endless";
// A rule holds for one answer, so Passport stands twice to spoil two of them.
const Harm Harms[] = {
    {"EndlessAnswers",
     {{Passport, Endless},
      {Passport, Endless},
      {"file:Version26/VersionDate.txt", Endless},
      {"file:Version26/Notice/notice.txt", Endless},
      {"http:10", Endless},
      {"http:907", Endless}},
     {NoServer, NoAnswer}},
    {"EndlessListAndNotice", {{"file:Version26/Version.txt", Endless}}, {"周末大战"}, FillNotice, true},
    {"UnsignedList", {}, {NotSafe}, SpoilList},
    {"ChangedAndEndlessFiles", {{"file:Version26/UI/a", Endless}}, {NotSafe}, SpoilFiles},
};

// Takes only the interface for parameters, since GuestTest already brings the test itself;
// TestWithParam would bring a second one.
class HostileServers : public GuestTest, public testing::WithParamInterface<Harm> {};

// Makes and signs a folder of resources, spoils it, and starts the host anew with it. Then a guest
// goes through all dialogs to the lobby, while the texts he sees are crossed off his list.
TEST_P(HostileServers, LeadToTheLobby) {
  const std::string folder = Files::Data() + "/host";
  for (const char* name : {"a", "b", "c"}) Files::Write(folder + "/UI/" + name, std::string_view(name));
  // 4,000,000,000 seconds after 1970 are in the year 2096. This no longer fits into 32 bits with a
  // sign, which end at 2,147,483,647.
  const std::chrono::sys_seconds someday{std::chrono::seconds(4'000'000'000)};
  std::filesystem::last_write_time(folder + "/UI/a", std::chrono::file_clock::from_sys(someday));
  // Has to run when the files and their times are final, and before they are spoilt: otherwise the
  // spoilt files would be signed as the right ones.
  ASSERT_EQ(std::system(Format("{} {} {}", RELEASE_PROGRAM, folder, DEVELOPMENT_KEY).c_str()), 0);
  if (GetParam().spoil) GetParam().spoil(folder);
  host.Stop();
  host.Start({"--files", folder});
  // The host takes new ports at each start, so its address is read only now. The rules follow for
  // the same reason: they are told to the process that runs.
  LoginData::KeloNetWorkIP = LoginData::KeloNetWork = host.Address();
  for (const auto& [on, what] : GetParam().rules) host.Rule(on, what);
  LiveForEver::isDownLoadResource = true;
  Begin();
  std::set<std::string_view> unread(GetParam().reads.begin(), GetParam().reads.end());
  EXPECT_TRUE(RunUntil(
      [&] {
        // Runs until the lobby is there, also before there is an interface, when there are no
        // texts to look through. Texts are read before buttons are pressed, so a dialog isn't
        // closed before it was looked at.
        for (const Ref<Text>& text :
             GameCache::UIParent ? GameCache::UIParent->AllBelow<Text>(false) : std::vector<Ref<Text>>())
          std::erase_if(unread, [&](std::string_view words) { return Contains(text->text, words); });
        // Tries the button of each dialog again and again, as it isn't known which comes next or
        // how often. A row that stays presses none of them until everything was read.
        for (const char* button : {"TishiSelect(Clone)/Root/Cancel", "bulletinboardui(Clone)/Root/Btn",
                                   "login(Clone)/Center/SwitchNumBg/FastRegister", "createcharacterui(Clone)/SureBtn"})
          if (!GetParam().stays || unread.empty()) Press(Format("Canvas/UIParent/{}", std::string_view(button)));
        return InLobby();
      },
      120));
  EXPECT_THAT(unread, testing::IsEmpty());
  TakeLog();
}

INSTANTIATE_TEST_SUITE_P(Start, HostileServers, testing::ValuesIn(Harms),
                         [](const auto& harm) { return std::string(harm.param.name); });

}  // namespace
