// What the day asks of fights.
#pragma once

namespace host {

int WeaponOfTheDay();  // the item that everybody holds in fights with one weapon for all
struct FightReport;
struct Player;
int PayOf(const Player& player, const FightReport& report);  // in gold; rank battles pay by the step

}  // namespace host
