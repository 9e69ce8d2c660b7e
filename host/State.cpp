#include "host/State.h"

#include <sqlite3.h>

#include <chrono>
#include <random>
#include <stdexcept>

#include "engine/base/text.h"

int64_t Now() {
  using namespace std::chrono;
  return duration_cast<milliseconds>(system_clock::now().time_since_epoch()).count();
}

namespace {

constexpr int FirstRole = 1001;

Json ItemsToJson(const Player& player) {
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
  player.config = Json::Of({{"sign7", "1;0;"}});
  for (const int item : {10001, 20001, 30001, 40001}) player.items[item] = {1, 1, Now() / 1000, 0};
}

std::string NewSession() {
  std::random_device chance;
  return Format("s{:X8}{:X8}", chance(), chance());
}

}  // namespace

State::State(const std::string& file) {
  if (sqlite3_open(file.c_str(), &database) != SQLITE_OK) throw std::runtime_error("can't open " + file);
  sqlite3_exec(database,
               "PRAGMA journal_mode=WAL; CREATE TABLE IF NOT EXISTS players(account TEXT PRIMARY KEY, state TEXT)",
               nullptr, nullptr, nullptr);
  sqlite3_stmt* rows = nullptr;
  sqlite3_prepare_v2(database, "SELECT account, state FROM players", -1, &rows, nullptr);
  while (sqlite3_step(rows) == SQLITE_ROW) {
    const auto text = [&](int column) {
      return std::string(reinterpret_cast<const char*>(sqlite3_column_text(rows, column)));
    };
    const Json state = Json::Parse(text(1)).value_or(Json());
    auto player = std::make_unique<Player>();
    player->account = text(0);
    player->id = state["id"].Int();
    player->session = state["session"].String();
    player->info = state["info"];
    player->social = state["social"];
    player->config = state["config"];
    for (const auto& [id, held] : state["items"].Members())
      player->items[ToInt(id)] = {held[0].Int(), held[1].Int(), held[2].Long(), held[3].Long()};
    byAccount[player->account] = std::move(player);
  }
  sqlite3_finalize(rows);
}

State::~State() { sqlite3_close(database); }

Player& State::Account(const std::string& name) {
  std::unique_ptr<Player>& player = byAccount[name];
  if (!player) {
    player = std::make_unique<Player>();
    player->account = name;
    player->id = FirstRole + static_cast<int>(byAccount.size()) - 1;
    Equip(*player);
  }
  player->session = NewSession();
  Save(*player);
  return *player;
}

Player* State::BySession(const std::string& session) {
  for (const auto& [name, player] : byAccount)
    if (player->session == session) return player.get();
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

void State::Save(const Player& player) {
  const std::string state = Json::Of({{"id", player.id},
                                      {"session", player.session},
                                      {"info", player.info},
                                      {"social", player.social},
                                      {"config", player.config},
                                      {"items", ItemsToJson(player)}})
                                .Text();
  sqlite3_stmt* insert = nullptr;
  sqlite3_prepare_v2(database, "INSERT OR REPLACE INTO players VALUES(?,?)", -1, &insert, nullptr);
  sqlite3_bind_text(insert, 1, player.account.c_str(), -1, SQLITE_TRANSIENT);
  sqlite3_bind_text(insert, 2, state.c_str(), -1, SQLITE_TRANSIENT);
  sqlite3_step(insert);
  sqlite3_finalize(insert);
}
