// What the day asks of fights.
#pragma once

namespace host {

int WeaponOfTheDay();  // the item that everybody holds in fights with one weapon for all

}  // namespace host
