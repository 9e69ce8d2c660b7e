/*
 * Finds and replaces text by Lua patterns with a backtracking matcher, and puts four functions
 * built on it into Lua's string table. A search by pattern sets up one matcher over the subject
 * and the pattern and asks it for a match at one place after another. The matcher gives back where
 * the match ends and keeps the captures, which must be pushed before the next attempt clears them.
 * Steps add up across attempts and go to the machine in batches.
 */
#include "engine/script/patterns.h"

#include <cctype>
#include <cstring>
#include <lua.hpp>

#include "engine/script/machine.h"

namespace {

constexpr char Escape = '%';
// Depth counts nested Match calls, each of which takes native stack; at the limit a Lua error is
// raised before the stack runs out.
constexpr int MostCaptures = 32, DeepestCall = 200;
constexpr int CountingStep = 10'000;

struct Text {
  const char *begin, *end;
  size_t Size() const { return static_cast<size_t>(end - begin); }
};

Text Argument(lua_State* L, int index) {
  size_t size = 0;
  const char* const begin = luaL_checklstring(L, index, &size);
  return {begin, begin + size};
}

bool IsOfClass(int c, int letter) {
  bool is = false;
  switch (std::tolower(letter)) {
    case 'a':
      is = std::isalpha(c);
      break;
    case 'c':
      is = std::iscntrl(c);
      break;
    case 'd':
      is = std::isdigit(c);
      break;
    case 'g':
      is = std::isgraph(c);
      break;
    case 'l':
      is = std::islower(c);
      break;
    case 'p':
      is = std::ispunct(c);
      break;
    case 's':
      is = std::isspace(c);
      break;
    case 'u':
      is = std::isupper(c);
      break;
    case 'w':
      is = std::isalnum(c);
      break;
    case 'x':
      is = std::isxdigit(c);
      break;
    default:
      return letter == c;
  }
  // A capital letter turns the class round: for "%D", '7' is a digit and gives false, 'x' gives
  // true.
  return std::isupper(letter) ? !is : is;
}

// Where char is signed, bytes above 127 are negative, which the <cctype> functions don't allow and
// which would break the range comparisons in IsInSet.
unsigned char Byte(const char* place) { return static_cast<unsigned char>(*place); }

// One attempt to find the pattern at one place.
class Matcher {
 public:
  Matcher(lua_State* L, Text subject, Text pattern) : L(L), subject(subject), pattern(pattern) {}

  // Where the match ends; null when there is none here.
  const char* At(const char* place) {
    captures = 0;
    depth = 0;
    return Match(place, pattern.begin);
  }

  // The capture as a value; the whole match when the pattern has none.
  void Push(int index, const char* begin, const char* end) const {
    if (index >= captures) {
      if (index != 0) luaL_error(L, "invalid capture index %%%d", index + 1);
      lua_pushlstring(L, begin, static_cast<size_t>(end - begin));
      return;
    }
    const Capture& capture = held[index];
    if (capture.kind == Capture::Open) luaL_error(L, "unfinished capture");
    if (capture.kind == Capture::Place)
      lua_pushinteger(L, capture.begin - subject.begin + 1);
    else
      lua_pushlstring(L, capture.begin, static_cast<size_t>(capture.end - capture.begin));
  }
  // All of them; `begin` null: none for a pattern without captures.
  int PushAll(const char* begin, const char* end) const {
    const int count = captures == 0 && begin ? 1 : captures;
    luaL_checkstack(L, count, "too many captures");
    for (int i = 0; i < count; ++i) Push(i, begin, end);
    return count;
  }

  // Also what others do with the text counts.
  void Count(size_t more = 1) {
    steps += more;
    if (steps < CountingStep) return;
    Machine::Count(L, static_cast<int64_t>(steps));
    steps = 0;
  }

 private:
  struct Capture {
    enum { Open, Closed, Place } kind;
    const char *begin, *end;
  };

  // Behind the class that begins at `p`.
  const char* EndOfClass(const char* p) const {
    // The form of the class is checked on the way, so that IsSingle and IsInSet can read it
    // without looking for the pattern's end. For "[^]a]" this skips "^", takes "]" and "a" as the
    // content and returns the place behind the last "]".
    if (*p++ == Escape) {
      if (p == pattern.end) luaL_error(L, "malformed pattern (ends with '%%')");
      return p + 1;
    }
    if (p[-1] != '[') return p;
    if (p < pattern.end && *p == '^') ++p;
    do {  // a "]" in the first place is itself
      if (p >= pattern.end) luaL_error(L, "malformed pattern (missing ']')");
      // An escape takes the next character along, so "%]" doesn't close the set. If that leads
      // past the end, the loop goes round once more to reach the error.
      if (*p++ == Escape) ++p;
    } while (p >= pattern.end || *p != ']');
    return p + 1;
  }

  static bool IsInSet(int c, const char* p, const char* last) {  // "[...]", `last` at its "]"
    const bool isIn = p[1] != '^';
    if (!isIn) ++p;
    while (++p < last) {
      if (*p == Escape) {
        if (IsOfClass(c, Byte(++p))) return isIn;
      } else if (p[1] == '-' && p + 2 < last) {
        if (Byte(p) <= c && c <= Byte(p + 2)) return isIn;
        p += 2;
      } else if (Byte(p) == c) {
        return isIn;
      }
    }
    return !isIn;
  }

  bool IsSingle(const char* s, const char* p, const char* end) const {
    if (s >= subject.end) return false;
    const int c = Byte(s);
    switch (*p) {
      case '.':
        return true;
      case Escape:
        return IsOfClass(c, Byte(p + 1));
      case '[':
        return IsInSet(c, p, end - 1);
      default:
        return Byte(p) == c;
    }
  }

  const char* Balanced(const char* s, const char* p) {
    if (p + 1 >= pattern.end) luaL_error(L, "malformed pattern (missing arguments to '%%b')");
    if (s >= subject.end || *s != *p) return nullptr;
    // With "%b()" on "(a(b)c)d" the count goes 1, 2, 1, 0 and the result points at "d". The
    // closing character is tested first, so in "%b||" the second bar closes.
    for (int open = 1; ++s < subject.end;) {
      Count();
      if (*s == p[1]) {
        if (--open == 0) return s + 1;
      } else if (*s == *p) {
        ++open;
      }
    }
    return nullptr;
  }

  // Takes all that fit, then gives them back one by one until the rest of the pattern, behind the
  // sign at `end`, matches too. For "%d*5" on "1255" it takes four, finds no "5" behind them, and
  // succeeds with three.
  const char* Most(const char* s, const char* p, const char* end) {
    ptrdiff_t i = 0;
    for (; IsSingle(s + i, p, end); ++i) Count();
    for (; i >= 0; --i)
      if (const char* const found = Match(s + i, end + 1)) return found;
    return nullptr;
  }

  // Tries the rest of the pattern first and takes one more character after each failure, so "<.->"
  // on "<a><b>" stops at the first ">". The loop needs no Count of its own: a Match that fails has
  // gone through the one in Follow.
  const char* Fewest(const char* s, const char* p, const char* end) {
    for (;;) {
      if (const char* const found = Match(s, end + 1)) return found;
      if (!IsSingle(s, p, end)) return nullptr;
      ++s;
    }
  }

  const char* Open(const char* s, const char* p, decltype(Capture::kind) kind) {
    if (captures >= MostCaptures) luaL_error(L, "too many captures");
    // The slot is filled before the rest is matched, as Close and Again look it up there. If the
    // rest fails it is given back, so that the next branch starts with the captures as they were.
    held[captures++] = {kind, s, s};
    const char* const found = Match(s, p);
    if (!found) --captures;
    return found;
  }

  const char* Close(const char* s, const char* p) {
    // The innermost open capture is the one to close: in "(a(b)c)" the first ")" goes to index 1,
    // the second, passing over that, to index 0.
    int index = captures - 1;
    while (index >= 0 && held[index].kind != Capture::Open) --index;
    if (index < 0) luaL_error(L, "invalid pattern capture");
    held[index].kind = Capture::Closed;
    held[index].end = s;
    const char* const found = Match(s, p);
    // An earlier repeat may come to this ")" again at another place and must find the capture
    // open.
    if (!found) held[index].kind = Capture::Open;
    return found;
  }

  const char* Again(const char* s, int letter) {
    const int index = letter - '1';
    if (index < 0 || index >= captures || held[index].kind == Capture::Open)
      luaL_error(L, "invalid capture index %%%d", index + 1);
    if (held[index].kind == Capture::Place) return nullptr;  // no text
    const auto size = static_cast<size_t>(held[index].end - held[index].begin);
    // memcmp runs over the whole capture in one call, so its length is counted rather than a
    // single step.
    Count(size);
    const bool same = static_cast<size_t>(subject.end - s) >= size && std::memcmp(held[index].begin, s, size) == 0;
    return same ? s + size : nullptr;
  }

  bool IsBorder(const char* s, const char* p, const char* end) const {
    // Both ends of the text count as a zero byte, so a border can lie there. In "ab12", "%f[%d]"
    // holds at "1", since "b" is no digit, but not at "2", which has a digit before it.
    const int before = s == subject.begin ? 0 : Byte(s - 1), after = s == subject.end ? 0 : Byte(s);
    return !IsInSet(before, p, end - 1) && IsInSet(after, p, end - 1);
  }

  // Branches that may have to be taken back come through here; plain items are passed over in
  // Follow's loop, so a long literal pattern adds no depth.
  const char* Match(const char* s, const char* p) {
    if (++depth > DeepestCall) luaL_error(L, "pattern too complex");
    const char* const found = Follow(s, p);
    --depth;
    return found;
  }

  const char* Follow(const char* s, const char* p) {
    while (p != pattern.end) {
      Count();
      const bool isLast = p + 1 == pattern.end;
      if (*p == '(') return !isLast && p[1] == ')' ? Open(s, p + 2, Capture::Place) : Open(s, p + 1, Capture::Open);
      if (*p == ')') return Close(s, p + 1);
      if (*p == '$' && isLast) return s == subject.end ? s : nullptr;
      if (*p == Escape && !isLast && p[1] == 'b') {
        s = Balanced(s, p + 2);
        if (!s) return nullptr;
        p += 4;
        continue;
      }
      if (*p == Escape && !isLast && p[1] == 'f') {
        p += 2;
        if (p == pattern.end || *p != '[') luaL_error(L, "missing '[' after '%%f' in pattern");
        const char* const end = EndOfClass(p);
        if (!IsBorder(s, p, end)) return nullptr;
        p = end;
        continue;
      }
      if (*p == Escape && !isLast && std::isdigit(Byte(p + 1))) {
        s = Again(s, p[1]);
        if (!s) return nullptr;
        p += 2;
        continue;
      }
      const char* const end = EndOfClass(p);
      const char how = end == pattern.end ? 0 : *end;
      if (how == '*') return Most(s, p, end);
      if (how == '-') return Fewest(s, p, end);
      const bool fits = IsSingle(s, p, end);
      // "ab?b" on "ab" first spends the "b" on the optional item, fails at the end of the text,
      // then goes on from the same place without it.
      if (how == '?') {
        if (fits)
          if (const char* const found = Match(s + 1, end + 1)) return found;
        p = end + 1;
        continue;
      }
      if (!fits) return nullptr;
      if (how == '+') return Most(s + 1, p, end);
      ++s;
      p = end;
    }
    return s;
  }

  lua_State* L;
  Text subject, pattern;
  Capture held[MostCaptures];
  int captures = 0, depth = 0;
  size_t steps = 0;
};

// Where the search begins: from 1, or from the end below 0.
size_t Start(lua_State* L, int index, size_t size) {
  const lua_Integer start = luaL_optinteger(L, index, 1);
  if (start > 0) return static_cast<size_t>(start) - 1;
  const auto length = static_cast<lua_Integer>(size);
  // For a text of 5, -2 gives 3, the fourth character, while 0 and -9 give 0.
  return start == 0 || start < -length ? 0 : static_cast<size_t>(length + start);
}

int Search(lua_State* L, bool finds) {
  const Text subject = Argument(L, 1);
  Text pattern = Argument(L, 2);
  const size_t start = Start(L, 3, subject.Size());
  if (start > subject.Size()) return lua_pushnil(L), 1;
  const char* place = subject.begin + start;
  if (finds && (lua_toboolean(L, 4) || std::string_view(pattern.begin, pattern.Size()).find_first_of("^$*+?.([%-") ==
                                           std::string_view::npos)) {
    // As it stands. This search is never slower than the two texts are long.
    const void* const found = memmem(place, static_cast<size_t>(subject.end - place), pattern.begin, pattern.Size());
    if (!found) return lua_pushnil(L), 1;
    const auto at = static_cast<const char*>(found) - subject.begin;
    lua_pushinteger(L, at + 1);
    lua_pushinteger(L, at + static_cast<lua_Integer>(pattern.Size()));
    return 2;
  }
  const bool anchored = pattern.begin != pattern.end && *pattern.begin == '^';
  if (anchored) ++pattern.begin;
  Matcher matcher(L, subject, pattern);
  do {
    if (const char* const end = matcher.At(place)) {
      if (!finds) return matcher.PushAll(place, end);
      lua_pushinteger(L, place - subject.begin + 1);
      lua_pushinteger(L, end - subject.begin);
      return matcher.PushAll(nullptr, nullptr) + 2;
    }
  } while (place++ < subject.end && !anchored);
  return lua_pushnil(L), 1;
}

int Find(lua_State* L) { return Search(L, true); }
int Match(lua_State* L) { return Search(L, false); }

// The next match of a gmatch; its values: subject, pattern, place to go on from, end of the last match (0: none).
int Next(lua_State* L) {
  size_t size = 0, patternSize = 0;
  const char* const text = lua_tolstring(L, lua_upvalueindex(1), &size);
  const char* const pattern = lua_tolstring(L, lua_upvalueindex(2), &patternSize);
  // Nil stands for no match yet, as 0 is a true end: that of an empty match at the front.
  const char* const last = lua_isnil(L, lua_upvalueindex(4)) ? nullptr : text + lua_tointeger(L, lua_upvalueindex(4));
  Matcher matcher(L, {text, text + size}, {pattern, pattern + patternSize});
  for (const char* place = text + lua_tointeger(L, lua_upvalueindex(3)); place <= text + size; ++place) {
    const char* const end = matcher.At(place);
    // This passes over an empty match right behind the last one: "%a*" on "ab c" gives "ab", skips
    // the empty one at offset 2 and goes on to "c".
    if (!end || end == last) continue;
    lua_pushinteger(L, end - text);
    lua_copy(L, -1, lua_upvalueindex(3));
    lua_replace(L, lua_upvalueindex(4));
    return matcher.PushAll(place, end);
  }
  return 0;
}

int EachMatch(lua_State* L) {
  const Text subject = Argument(L, 1);
  // Called for its check, which also turns a number into a string in its slot; Next reads that as
  // an upvalue without a test.
  Argument(L, 2);
  // With size + 1 Next's loop finds no place left, so a start beyond the text yields no match.
  const size_t start = std::min(Start(L, 3, subject.Size()), subject.Size() + 1);
  lua_settop(L, 2);
  lua_pushinteger(L, static_cast<lua_Integer>(start));
  lua_pushnil(L);
  lua_pushcclosure(L, Next, 4);
  return 1;
}

// What stands in place of a match: "%1" in a text is a capture, "%0" all of it.
void AddText(lua_State* L, luaL_Buffer& out, Matcher& matcher, const char* begin, const char* end) {
  const Text text = Argument(L, 3);
  matcher.Count(text.Size());
  for (const char* c = text.begin; c < text.end; ++c) {
    if (*c != Escape) {
      luaL_addchar(&out, *c);
      continue;
    }
    ++c;
    if (c < text.end && *c == Escape) {
      luaL_addchar(&out, Escape);
    } else if (c < text.end && *c == '0') {
      luaL_addlstring(&out, begin, static_cast<size_t>(end - begin));
    } else if (c < text.end && std::isdigit(Byte(c))) {
      matcher.Push(*c - '1', begin, end);
      luaL_tolstring(L, -1, nullptr);
      lua_remove(L, -2);
      luaL_addvalue(&out);
    } else {
      luaL_error(L, "invalid use of '%%' in replacement string");
    }
  }
}

void Replace(lua_State* L, luaL_Buffer& out, Matcher& matcher, const char* begin, const char* end) {
  const int kind = lua_type(L, 3);
  if (kind == LUA_TFUNCTION) {
    lua_pushvalue(L, 3);
    lua_call(L, matcher.PushAll(begin, end), 1);
  } else if (kind == LUA_TTABLE) {
    matcher.Push(0, begin, end);
    lua_gettable(L, 3);
  } else {
    return AddText(L, out, matcher, begin, end);
  }
  // Nil and false keep the match as it was. The pop comes first, because the buffer may keep its
  // storage on top of the stack.
  if (!lua_toboolean(L, -1)) {
    lua_pop(L, 1);
    return luaL_addlstring(&out, begin, static_cast<size_t>(end - begin));
  }
  if (!lua_isstring(L, -1)) luaL_error(L, "invalid replacement value (a %s)", luaL_typename(L, -1));
  luaL_addvalue(&out);
}

int ReplaceAll(lua_State* L) {
  const Text subject = Argument(L, 1);
  Text pattern = Argument(L, 2);
  const int kind = lua_type(L, 3);
  luaL_argexpected(L, kind == LUA_TNUMBER || kind == LUA_TSTRING || kind == LUA_TFUNCTION || kind == LUA_TTABLE, 3,
                   "string/function/table");
  // Each match ends further on than the one before, so there are at most size + 1 of them and the
  // default is no limit.
  const lua_Integer most = luaL_optinteger(L, 4, static_cast<lua_Integer>(subject.Size()) + 1);
  const bool anchored = pattern.begin != pattern.end && *pattern.begin == '^';
  if (anchored) ++pattern.begin;
  Matcher matcher(L, subject, pattern);
  lua_Integer count = 0;
  luaL_Buffer out;
  luaL_buffinit(L, &out);
  const char *place = subject.begin, *last = nullptr;
  while (count < most) {
    const char* const end = matcher.At(place);
    // "x*" on "ab" with "-" gives "-a-b-" and 3. After the empty match at the front the same one
    // is found again with `end` equal to `last`, so "a" is copied and the search moves on.
    if (end && end != last) {
      ++count;
      Replace(L, out, matcher, place, end);
      place = last = end;
    } else if (place < subject.end) {
      luaL_addchar(&out, *place++);
    } else {
      break;
    }
    if (anchored) break;
  }
  luaL_addlstring(&out, place, static_cast<size_t>(subject.end - place));
  luaL_pushresult(&out);
  lua_pushinteger(L, count);
  return 2;
}

}  // namespace

void AddPatternWords(lua_State* L) {
  const luaL_Reg words[] = {{"find", Find}, {"match", Match}, {"gmatch", EachMatch}, {"gsub", ReplaceAll}, {}};
  // The library has to be open by now. Its table is also the __index of strings, so
  // `text:find(...)` reaches these functions too.
  lua_getglobal(L, LUA_STRLIBNAME);
  luaL_setfuncs(L, words, 0);
  lua_pop(L, 1);
}
