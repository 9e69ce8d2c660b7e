// find, match, gmatch and gsub of the string library, as scripts know them. Here each step counts like an instruction:
// a pattern that would search for hours fails like any other script that runs for too long.
#pragma once

struct lua_State;

void AddPatternWords(lua_State* L);  // in place of the library's own
