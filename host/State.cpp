/*
 * Keeps accounts and shared values in memory and writes them through to an SQLite database as JSON
 * text. The constructor reads both tables whole; lookups then search the memory alone, and rows
 * are read again only to undo. Callers change a Player in place and call Save; when the write
 * fails, the player is filled from the last row and an exception goes out. Together joins several
 * saves into one transaction.
 */
#include "host/State.h"

#include <openssl/evp.h>
#include <openssl/rand.h>
#include <sqlite3.h>

#include <array>
#include <chrono>
#include <cmath>
#include <stdexcept>

#include "engine/base/text.h"
#include "host/Subject.h"

namespace host {

static int64_t ahead = 0;  // milliseconds

int64_t Now() {
  using namespace std::chrono;
  return duration_cast<milliseconds>(system_clock::now().time_since_epoch()).count() + ahead;
}

// Parts of a day count, too: 0.5 becomes 43,200,000 milliseconds. Saved times come from Now, so
// they carry the shift.
void SetAhead(double days) { ahead = std::llround(days * 24 * 3600 * 1000); }

namespace {

constexpr int FirstRole = 1001;

Json ItemsToJson(const Player& player) {
  // Fill reads the four numbers back by their place in the list, so the order here must stay as it
  // is.
  Json items = Json::Of({});
  for (const auto& [id, held] : player.items)
    items.Set(std::to_string(id), Json::List({held.num, held.wear, held.since, held.expiry}));
  return items;
}

// What a new role has: a weapon, clothes, some money.
void Equip(Player& player) {
  player.info = Json::Of({{"roleId", player.id},
                          {"name", player.account},
                          {"level", 1},
                          {"exp", 0},
                          {"upExp", 100},
                          {"stepUpExp", 100},
                          {"sex", 0},  // until the player makes a character
                          {"color", 1},
                          {"eyeColor", 0},
                          {"guide", "-1"},
                          {"func", "1,2,3,4,5,6,7,8,9,11,12,13,14,15,16"},
                          {"title", "0"},
                          {"Equipids", "101,10001;102,20001;103,30001;104,40001"}});
  player.social = Json::Of({{"copper", 1000}, {"diamond", 100}, {"monthCard", "0,0,0"}, {"rs", "{}"}});
  player.config = Json::Of({});
  player.since = Now() / 1000;
  // The items that Equipids names above: one of each, worn, with expiry 0.
  for (const int item : {10001, 20001, 30001, 40001}) player.items[item] = {1, 1, player.since, 0};
  // Comes last, so that the other subjects find info, social and the first items filled in.
  NewRole::Tell(player);
}

// Serves loading and undoing alike. Fields that Save doesn't write, such as hasBegun or losses,
// are left alone here, so an undo doesn't reset them.
void Fill(Player& player, const Json& state) {
  player.id = state["id"].Int();
  player.password = state["password"].String();
  player.session = state["session"].String();
  player.device = state["device"].String();
  player.info = state["info"];
  player.social = state["social"];
  player.config = state["config"];
  player.records = state.Has("records") ? state["records"] : Json::Of({});
  player.more = state.Has("more") ? state["more"] : Json::Of({});
  player.since = state["since"].Long(Now() / 1000);
  // At an undo the player still holds what the failed change gave him; without this those items
  // would stay.
  player.items.clear();
  for (const auto& [id, held] : state["items"].Members())
    player.items[ToInt(id)] = {held[0].Int(), held[1].Int(), held[2].Long(), held[3].Long()};
}

using Block = std::array<uint8_t, 16>;

Block Random() {
  Block bytes;
  if (RAND_bytes(bytes.data(), bytes.size()) != 1) throw std::runtime_error("no random numbers");
  return bytes;
}

// Slow on purpose, so that a stolen file doesn't give the passwords away.
std::string Hashed(const std::string& password, std::span<const uint8_t> salt) {
  // scrypt needs about 128 * Rounds * BlockSize bytes, here 128 * 16384 * 8 = 16 MiB, which fits
  // into the 32 MiB allowed. These numbers aren't kept beside the hash: with others, the passwords
  // already saved would no longer match.
  constexpr uint64_t Rounds = 1 << 14, BlockSize = 8, Lanes = 1, Memory = 32 << 20;
  std::array<uint8_t, 32> hash;
  if (EVP_PBE_scrypt(password.data(), password.size(), salt.data(), salt.size(), Rounds, BlockSize, Lanes, Memory,
                     hash.data(), hash.size()) != 1)
    throw std::runtime_error("a password can't be hashed");
  // The salt goes in front, since IsPassword needs it to repeat the hash.
  return Hex(salt) + ":" + Hex(hash);
}

// Sessions and devices' numbers are random by themselves: a quick sum will do.
std::string Mark(const std::string& session) {
  // Without a salt the same text gives the same mark each time, which lets BySession compare
  // marks.
  std::array<uint8_t, 32> sum;
  EVP_Digest(session.data(), session.size(), sum.data(), nullptr, EVP_sha256(), nullptr);
  return Hex(sum);
}

// The whole text: to the first zero it may be another one's.
void Bind(sqlite3_stmt* statement, int place, const std::string& text) {
  // SQLITE_TRANSIENT makes SQLite take a copy, so the text needn't outlive this call.
  sqlite3_bind_text(statement, place, text.data(), static_cast<int>(text.size()), SQLITE_TRANSIENT);
}

}  // namespace

std::string RandomText() { return Hex(Random()); }

State::State(const std::string& file, bool newcomers) : newcomers(newcomers) {
  if (sqlite3_open(file.c_str(), &database) != SQLITE_OK) throw std::runtime_error("can't open " + file);
  sqlite3_exec(database,
               // A busy disk takes seconds for each "now": everybody would wait. Without it a power cut costs the last
               // moments, and an end of this process nothing.
               "PRAGMA journal_mode=WAL; PRAGMA synchronous=NORMAL; PRAGMA secure_delete=ON;"
               "CREATE TABLE IF NOT EXISTS players(account TEXT PRIMARY KEY, state TEXT);"
               "CREATE TABLE IF NOT EXISTS shared(name TEXT PRIMARY KEY, value TEXT)",
               nullptr, nullptr, nullptr);
  EachRow("SELECT account, state FROM players", [this](const std::string& account, const std::string& state) {
    auto player = std::make_unique<Player>();
    player->account = account;
    Fill(*player, Json::Parse(state).value_or(Json()));
    byAccount[account] = std::move(player);
  });
  EachRow("SELECT name, value FROM shared", [this](const std::string& name, const std::string& value) {
    shared[name] = Json::Parse(value).value_or(Json());
  });
}

void State::EachRow(const char* query, const std::function<void(const std::string&, const std::string&)>& take) {
  sqlite3_stmt* rows = nullptr;
  sqlite3_prepare_v2(database, query, -1, &rows, nullptr);
  int found = SQLITE_DONE;
  // Ends with SQLITE_DONE after the last row. Any other code means that reading broke off, also
  // when the query couldn't be prepared, and then the caller gets an exception instead of half a
  // table.
  while ((found = sqlite3_step(rows)) == SQLITE_ROW) {
    const auto text = [&](int column) {
      const auto* const begin = reinterpret_cast<const char*>(sqlite3_column_text(rows, column));
      return std::string(begin, static_cast<size_t>(sqlite3_column_bytes(rows, column)));
    };
    take(text(0), text(1));
  }
  sqlite3_finalize(rows);
  if (found == SQLITE_DONE) return;
  const bool isDisk = sqlite3_errcode(database) == SQLITE_IOERR;  // as a full one says, too: the file is good
  throw std::runtime_error(
      Format("{} can't be read: {}. {}", std::string_view(sqlite3_db_filename(database, nullptr)),
             std::string_view(sqlite3_errmsg(database)),
             std::string_view(isDisk ? "Is the disk full?" : "Moved elsewhere, it makes room for new accounts.")));
}

bool State::Do(const char* command) { return sqlite3_exec(database, command, nullptr, nullptr, nullptr) == SQLITE_OK; }

std::string State::Why() const { return std::string("not saved: ") + sqlite3_errmsg(database); }

void State::Together(const std::function<void()>& change) {
  // A call within another one joins it: the outer one commits, or undoes everything.
  if (together) return change();
  together = true;
  // Put opens the transaction at the first save, so a change that saves nothing needs neither
  // BEGIN nor COMMIT.
  writes = false;
  try {
    change();
    // A commit that fails is handled below like an exception from the change itself.
    if (writes && !Do("COMMIT")) throw std::runtime_error(Why());
  } catch (...) {
    // Must come before the rows are read again, or they would still show what is being undone.
    if (writes) Do("ROLLBACK");
    together = false;
    // Only players that went through Save are put back. One who was registered in this change has
    // no row, and Return removes him.
    for (Player* const player : std::exchange(players, {})) Return(*player);
    for (const std::string& name : std::exchange(names, {})) ReturnShared(name);
    throw;
  }
  together = false;
  players.clear();
  names.clear();
}

bool State::Put(const char* command, const std::string& key, const std::string& value) {
  // The first save within Together finds `writes` false, sets it and begins; the second finds it
  // true and goes on. Outside Together, SQLite commits each statement by itself.
  if (together && !std::exchange(writes, true)) Do("BEGIN");
  sqlite3_stmt* insert = nullptr;
  sqlite3_prepare_v2(database, command, -1, &insert, nullptr);
  Bind(insert, 1, key);
  Bind(insert, 2, value);
  const bool kept = sqlite3_step(insert) == SQLITE_DONE;
  sqlite3_finalize(insert);
  return kept;
}

void State::Share(const std::string& name, Json value) {
  if (together) names.insert(name);
  if (!Put("INSERT OR REPLACE INTO shared VALUES(?,?)", name, value.Text())) throw std::runtime_error(Why());
  // Memory follows only after the write, so a failed one leaves the old value here.
  shared[name] = std::move(value);
}

State::~State() { sqlite3_close(database); }

Player& State::Register(const std::string& name) {
  std::unique_ptr<Player>& player = byAccount[name];
  if (!player) {
    player = std::make_unique<Player>();
    player->account = name;
    // The entry made above is counted already: the first account gets 1001 + 1 - 1 = 1001, the
    // third 1003.
    player->id = FirstRole + static_cast<int>(byAccount.size()) - 1;
    Equip(*player);
    // Replaces what Equip has set. Nothing is written yet: a new player reaches the database with
    // his first Save.
    if (newcomers) player->info.Set("name", "").Set("guide", "").Set("func", "");
  }
  return *player;
}

Player* State::Account(const std::string& name) {
  // Looks without operator[], which would leave an entry without a player for an unknown name, and
  // the loops below would stumble over it.
  const auto found = byAccount.find(name);
  return found == byAccount.end() ? nullptr : found->second.get();
}

void State::SetPassword(Player& player, const std::string& password) {
  // A new salt each time: the same password gives another text for each player.
  player.password = Hashed(password, Random());
  Save(player);
}

bool State::IsPassword(const Player& player, const std::string& password) const {
  const auto salt = FromHex(player.password.substr(0, player.password.find(':')));
  // Without a password there is no salt, and whatever is given is refused.
  return salt && !salt->empty() && Hashed(password, *salt) == player.password;
}

bool State::IsDevice(Player& player, const std::string& device) const {
  // The first device is noted in memory only; it lasts once the player is saved.
  if (player.device.empty()) player.device = Mark(device);
  return player.device == Mark(device);
}

std::string State::NewSession(Player& player) {
  const std::string session = RandomText();
  // Only the mark is kept, so the session itself can't be had again after this returns.
  player.session = Mark(session);
  Save(player);
  return session;
}

Player* State::BySession(const std::string& session) {
  const std::string mark = Mark(session);
  for (const auto& [name, player] : byAccount)
    if (player->session == mark) return player.get();
  return nullptr;
}

Player* State::ById(int id) {
  for (const auto& [name, player] : byAccount)
    if (player->id == id) return player.get();
  return nullptr;
}

bool State::NameTaken(const std::string& name) const {
  for (const auto& [account, player] : byAccount)
    if (player->info["name"].String() == name) return true;
  return false;
}

void State::Save(Player& player) {
  // Fill must read the same members. A field left out here is gone after a restart.
  const std::string state = Json::Of({{"id", player.id},
                                      {"password", player.password},
                                      {"session", player.session},
                                      {"device", player.device},
                                      {"info", player.info},
                                      {"social", player.social},
                                      {"config", player.config},
                                      {"records", player.records},
                                      {"more", player.more},
                                      {"since", player.since},
                                      {"items", ItemsToJson(player)}})
                                .Text();
  if (together) players.insert(&player);
  if (Put("INSERT OR REPLACE INTO players VALUES(?,?)", player.account, state)) return;
  // Taken before Return, whose own queries would replace the connection's last error.
  const std::string why = Why();
  // The reference may be dead after this: a player without a row is erased.
  Return(player);
  throw std::runtime_error(why);
}

State::Row State::Kept(const char* query, const std::string& key, Json& value) {
  sqlite3_stmt* row = nullptr;
  sqlite3_prepare_v2(database, query, -1, &row, nullptr);
  Bind(row, 1, key);
  const int found = sqlite3_step(row);
  if (found == SQLITE_ROW)
    value = Json::Parse(reinterpret_cast<const char*>(sqlite3_column_text(row, 0))).value_or(Json());
  sqlite3_finalize(row);
  // A failed read must not pass for None, because Return would then drop a player who exists.
  return found == SQLITE_ROW ? Row::Found : found == SQLITE_DONE ? Row::None : Row::Unknown;
}

void State::Return(Player& player) {
  Json state;
  const Row found = Kept("SELECT state FROM players WHERE account=?", player.account, state);
  if (found == Row::Found) Fill(player, state);
  // The name is copied, as erasing destroys the player who holds it. When the row can't be read,
  // he stays as he is.
  if (found == Row::None) byAccount.erase(std::string(player.account));
}

void State::ReturnShared(const std::string& name) {
  Json value;
  // A name that was never kept gets an empty value again.
  if (Kept("SELECT value FROM shared WHERE name=?", name, value) != Row::Unknown) shared[name] = value;
}

}  // namespace host
