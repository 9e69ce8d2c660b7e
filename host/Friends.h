// Who is whose friend, for whoever asks about people.
#pragma once

#include "engine/base/json.h"
#include "host/Neighbours.h"

namespace host {

enum class Relation { Asked = 0, Friend = 1, Blocked = 2, Stranger = 3, Over = 4 };

Relation RelationOf(const Player& player, int other);
std::vector<int> FriendsOf(const Player& player);
Json PeopleOf(Game& game, const Player& player);  // friends and those he blocks, as his client lists them
// Who could be invited, or followed into his team. "fs": 1 while he fights.
Json::Array OnlineFriendsOf(Game& game, const Player& player);
// An entry as lists of people have it: {"id","info","equip","status"}.
Json Entry(const Person& person, Relation relation);

}  // namespace host
