// The guilds as their own records have them, for as long as one request needs them: what isn't kept never happened.
#pragma once

#include <string>
#include <vector>

#include "engine/base/fields.h"
#include "engine/base/json.h"

namespace host {

class Game;
class Link;
class Purse;

struct Guild {
  static constexpr int FirstOfPlayers = 101;  // those below are made up
  enum Post { Leader = 1, Deputy = 2, Plain = 4 };
  enum Event { Joined = 41, Left, Expelled, Promoted, HandedOver, TakenOver };  // of the log

  struct Member {
    int id = 0, job = Plain, deed = 0, deedWeek = 0;
    int64_t seen = 0;  // milliseconds
    FIELDS(id, job, deed, deedWeek, seen)
  };

  int id = 0, level = 1, exp = 0, deed = 0;
  int isOpen = 0;  // 1: who applies is in
  int crowd = 0;   // members of made-up ones whom nobody knows by name
  std::string name, bulletin;
  int64_t since = 0;
  std::vector<Member> members;
  std::vector<int> applicants;
  std::vector<std::string> log;
  FIELDS(id, level, exp, deed, isOpen, crowd, name, bulletin, since, members, applicants, log)

  Member* Find(int role);
  int Count() const { return static_cast<int>(members.size()) + crowd; }
  int Most() const;
  bool IsMadeUp() const { return id < FirstOfPlayers; }
  int LeaderId() const;
  void Note(Event event, const std::string& who, const std::string& other = {});
};

class GuildBook {
 public:
  static constexpr int Changed = 63;  // the push

  explicit GuildBook(Game& game);
  Game& game;
  std::vector<Guild> guilds;
  int next = Guild::FirstOfPlayers;
  void Keep();

  Guild* Find(int id);
  Guild* Of(int role);
  // The player's guild, when his post allows what he asks for; else he is told why not.
  Guild* For(Link& link, int lowestPost);
  std::string NameOf(int role) const;

  // As lists show it to somebody, who may have applied.
  Json Card(const Guild& guild, int reader = 0) const;
  Json Row(const Guild::Member& member) const;
  Json Whole(const Guild& guild) const;

  void Tell(const Guild& guild, const Json& push) const;
  void TellAll(const Guild& guild) const { Tell(guild, Whole(guild)); }
  void TellApplicants(const Guild& guild) const;  // their dots: whether anybody still applies
  void WithdrawApplications(int role);            // who has found a guild applies nowhere any more

 private:
  void MakeUp();
  int RankOf(const Guild& guild) const;
  int week = 0;  // of the members' deeds
};

// Places in the counter "team".
enum class TeamCounter { Founded = 0, Entered = 1, Fights = 3, Applied = 4 };
void CountTeam(Purse& purse, TeamCounter which);

}  // namespace host
