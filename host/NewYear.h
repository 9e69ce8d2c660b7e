// What the parts of the New Year's event share.
#pragma once

namespace host {

class Link;

constexpr int NewYear = 35, Diamonds = 2;  // its requests; what is paid with
bool IsNewYear(Link& link);                // else it refuses

}  // namespace host
