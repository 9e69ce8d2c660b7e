// What ends with an edition of an event, and what stays for life.
#pragma once

namespace host {

class Purse;

// On a player's first moment of a day, once the day's events are known.
void BeginEditions(Purse& purse);

}  // namespace host
