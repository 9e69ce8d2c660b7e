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
  std::string account;
  std::string password, session, device;  // only what tells whether a given one is right
  Json info, social, config;      // as the login reply carries them
  std::map<int, Holding> items;   // by item
  int lastResult = 0;             // the room of the last settlement
};

class State {
 public:
  explicit State(const std::string& file);  // ":memory:" for none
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
  const std::map<std::string, std::unique_ptr<Player>>& All() const { return byAccount; }

 private:
  void Return(Player& player);  // to what was kept last
  sqlite3* database = nullptr;
  std::map<std::string, std::unique_ptr<Player>> byAccount;
};

int64_t Now();             // Unix milliseconds
std::string RandomText();  // nobody guesses it
