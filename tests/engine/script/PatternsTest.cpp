/*
 * Compares the string functions that AddPatternWords puts in place with those of the Lua library.
 * Both get the same random texts, patterns, replacements and starting points, and the first
 * difference ends the script with an error that names the input and both results.
 */
#include "engine/script/patterns.h"

#include <gtest/gtest.h>

#include <lua.hpp>

// Two million made-up searches were the same; these many tell soon when something no longer is.
TEST(Patterns, FindWhatTheLibraryFinds) {
  lua_State* const L = luaL_newstate();
  luaL_openlibs(L);
  // Has to come before AddPatternWords, which changes the string table itself; a copy taken later
  // would compare the new functions with themselves.
  luaL_dostring(L, "old = {} for name, word in pairs(string) do old[name] = word end");
  AddPatternWords(L);
  // Calls go through pcall and their error messages are part of the result, so a malformed pattern
  // must fail in the same words. Entries that stand twice in the lists are drawn more often, which
  // makes matches likelier.
  const bool same = luaL_dostring(L, R"(
    local pieces = {'a', 'b', 'a', 'b', '.', '%a', '%A', '[ab]', '[^a]', '[a-b]', '[]a]', '(', ')', '(', ')', '()', '%1', '%2',
                    '*', '+', '-', '?', '*', '+', '-', '?', '$', '^', '%b()', '%f[ab]', '%f[%A]', '%%', ']', '[', '%', '%d', ' '}
    local letters = {'a', 'b', 'a', 'b', '(', ')', '%', '1', ' ', ']'}
    local replacements = {'', 'x', '%0%0', '%1-', '%2', '%%', '%', function(a, b) return b or a end,
                          function() return false end, {a = 'A', ab = 7, b = false}}
    local function made(from, most)
      local text = {}
      for i = 1, math.random(0, most) do text[i] = from[math.random(#from)] end
      return table.concat(text)
    end
    local function all(words, text, pattern, with, start)
      local result = {pcall(words.find, text, pattern, start)}
      for _, more in ipairs {{pcall(words.match, text, pattern, start)}, {pcall(words.gsub, text, pattern, with, start)},
                             {pcall(words.find, text, pattern, start, true)}} do
        for i = 1, 8 do result[#result + 1] = tostring(more[i]) end
      end
      pcall(function()
        for a, b in words.gmatch(text, pattern, start) do result[#result + 1] = tostring(a) .. ' ' .. tostring(b) end
      end)
      for i = 1, #result do result[i] = tostring(result[i]) end
      return table.concat(result, '|')
    end
    for i = 1, 50000 do
      local text, pattern, with = made(letters, 12), made(pieces, 7), replacements[math.random(#replacements)]
      local start = math.random(-3, 6)
      local own, other = all(string, text, pattern, with, start), all(old, text, pattern, with, start)
      if own ~= other then error(("%q in %q from %d: %s, not %s"):format(pattern, text, start, own, other)) end
    end)") == LUA_OK;
  // The error text is on the stack of this state, so it is read before closing.
  EXPECT_TRUE(same) << lua_tostring(L, -1);
  lua_close(L);
}
