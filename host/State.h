// What players own, in a database, so that it is there tomorrow.
#pragma once

#include <map>
#include <memory>
#include <string>

#include "engine/base/json.h"

struct sqlite3;

struct Holding {
  int num = 0, wear = 0;
  int64_t since = 0, expiry = 0;  // Unix seconds; expiry 0: for ever
};

struct Player {
  int id = 0;
  std::string account, session;
  Json info, social, config;     // as the login reply carries them
  std::map<int, Holding> items;  // by item
  int lastResult = 0;            // the room of the last settlement
};

class State {
 public:
  explicit State(const std::string& file);  // ":memory:" for none
  ~State();

  // Makes the account when there is none.
  Player& Account(const std::string& name);
  bool HasAccount(const std::string& name) const { return byAccount.contains(name); }
  Player* BySession(const std::string& session);
  Player* ById(int id);
  bool NameTaken(const std::string& name) const;
  void Save(const Player& player);
  const std::map<std::string, std::unique_ptr<Player>>& All() const { return byAccount; }

 private:
  sqlite3* database = nullptr;
  std::map<std::string, std::unique_ptr<Player>> byAccount;
};

int64_t Now();  // Unix milliseconds
