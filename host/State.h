// What players own, in a database, so that it is there tomorrow.
#pragma once

#include <functional>
#include <map>
#include <memory>
#include <set>
#include <string>

#include "engine/base/json.h"

struct sqlite3;

namespace host {

struct Holding {
  int num = 0, wear = 0;
  int64_t since = 0, expiry = 0;  // Unix seconds; expiry 0: for ever
};

struct Player {
  int id = 0;
  std::string account;
  std::string password, session, device;  // only what tells whether a given one is right
  int64_t since = 0;                      // Unix seconds: when he made his account
  Json info, social, config;              // as the login reply carries them
  Json records = Json::Of({});            // further members of the login reply, such as "achive" or "dayConfig"
  Json more = Json::Of({});               // what only the servers know of him, a member for each subject
  std::map<int, Holding> items;           // by item
  bool hasBegun = false;                  // a fight, since these servers run: they know how it goes
  int lastResult = 0;                     // the room of the last settlement
  Json settlement;                        // how he was told of it
  int losses = 0;                         // of his link, since these servers run
};

class State {
 public:
  State(const std::string& file, bool newcomers);  // ":memory:" for none
  ~State();

  Player& Register(const std::string& name);  // the old one when there is one
  Player* Account(const std::string& name);
  void SetPassword(Player& player, const std::string& password);
  bool IsPassword(const Player& player, const std::string& password) const;
  // Whether a guest comes from the device that made his account. Those of earlier versions take the first one.
  bool IsDevice(Player& player, const std::string& device) const;
  std::string NewSession(Player& player);  // the one before ends
  Player* BySession(const std::string& session);
  Player* ById(int id);
  bool NameTaken(const std::string& name) const;
  // Throws when it can't be kept, and then nothing was changed: nobody is to be told otherwise.
  void Save(Player& player);
  // What belongs to nobody alone, such as guilds: by name. Throws when it can't be kept.
  const Json& Shared(const std::string& name) { return shared[name]; }
  void Share(const std::string& name, Json value);
  // All that `change` saves is kept at once, or nothing of it: then this throws, and everybody has what he had before.
  void Together(const std::function<void()>& change);
  const std::map<std::string, std::unique_ptr<Player>>& All() const { return byAccount; }

 private:
  void EachRow(const char* query, const std::function<void(const std::string&, const std::string&)>& take);
  bool Put(const char* command, const std::string& key, const std::string& value);
  void Return(Player& player);  // to what was kept last
  void ReturnShared(const std::string& name);
  enum class Row { Found, None, Unknown };  // Unknown: the disk can't be read
  Row Kept(const char* query, const std::string& key, Json& value);
  bool Do(const char* command);
  std::string Why() const;
  sqlite3* database = nullptr;
  const bool newcomers;
  std::map<std::string, std::unique_ptr<Player>> byAccount;
  std::map<std::string, Json> shared;
  bool together = false, writes = false;  // within Together; something was saved there
  std::set<Player*> players;              // that were saved there
  std::set<std::string> names;
};

int64_t Now();               // Unix milliseconds
void SetAhead(double days);  // by which the clock of the servers is ahead
std::string RandomText();    // nobody guesses it

}  // namespace host
