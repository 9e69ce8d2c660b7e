// Copies a source file and puts a hook behind the opening brace of each method that is defined outside its class, so
// that patch scripts can replace it. Messages of compiler and debugger go on naming the source itself.
//
//   hooks SOURCE COPY ROOT
//
// ROOT is where the source's own headers are looked up: they tell which methods are static. COPY.d lists those read.
// What this reader of C++ isn't sure of stays as it is.
//
//   hooks ROOT BASES
//
// writes a source that names the base classes of every class below ROOT, so that scripts find what those inherit.
#include <algorithm>
#include <filesystem>
#include <fstream>
#include <iostream>
#include <map>
#include <memory>
#include <set>
#include <sstream>
#include <string>
#include <string_view>
#include <vector>

namespace {

namespace fs = std::filesystem;
using Words = std::set<std::string_view>;

// A parameter that ends in one of these has no name, as in "unsigned int".
const Words typeWords = {"auto", "bool", "char",  "char8_t", "char16_t", "char32_t", "double", "float",
                         "int",  "long", "short", "signed",  "unsigned", "void",     "wchar_t"};
// These don't make a type by themselves: "const Foo" is a Foo without a name, not a parameter
// called Foo.
const Words typePrefixes = {"const", "volatile", "struct", "class", "enum", "union", "typename", "register"};
// A method with one of these before its name takes no hook.
const Words unfitWords = {"consteval", "constexpr", "extern", "friend", "inline", "noreturn", "operator", "template"};

// Letters of any language can stand in a name.
bool IsNamePart(char c) { return isalnum(static_cast<unsigned char>(c)) || c == '_' || (c & 0x80); }
// Digits also pass IsNamePart, so a name has to be told from a number by its first character.
bool IsDigit(char c) { return c >= '0' && c <= '9'; }

struct Token {
  // Points into the text of its Source, so it lives no longer than that.
  std::string_view text;
  // 0 stands for none. A partner comes after its opening bracket and so can't have index 0.
  // Closing brackets keep 0.
  size_t mate = 0;  // of an opening bracket: its partner
  bool IsName() const { return IsNamePart(text[0]) && !IsDigit(text[0]); }
};

// A method's declaration in its class.
struct Member {
  std::string_view name;
  size_t parameters;
  // `fit` is false where a hook can't go in. Such members are kept as well, because main has to
  // see them among the overloads.
  bool isStatic, fit;
};

// A method's definition outside its class.
struct Definition {
  std::vector<std::string_view> path;  // of its class, from the outside
  std::string_view name;
  // These are indices of tokens; Source::Offset turns them into places in the text.
  size_t open, brace;  // of its parameters, of its body
  bool returnsNothing, isRoutine;
};

// One file, read once by its constructor: text to tokens, then brackets to pairs, then
// declarations. The later steps jump over brackets by their mates, so pairing has to come first.
// If it fails, tokens and includes are there but no classes, members or definitions, and the file
// gets no hooks.
class Source {
 public:
  explicit Source(const fs::path& file) {
    std::stringstream whole;
    whole << std::ifstream(file, std::ios::binary).rdbuf();
    text = whole.str();
    Split();
    if (Pair()) ReadScope(0, tokens.size(), {});
  }
  // A copy would hold tokens that point into the text of the first.
  Source(const Source&) = delete;

  // Brackets are jumped over, those of templates too.
  std::vector<std::pair<size_t, size_t>> Parameters(size_t open) const {
    std::vector<std::pair<size_t, size_t>> found;
    // `open` has to be an opening bracket. For "(std::map<int, int> a, int b)" two ranges come
    // back, since the comma inside the template is jumped over.
    const size_t end = tokens[open].mate;
    size_t start = open + 1;
    for (size_t i = start; i < end; i = Next(i))
      if (tokens[i].text == ",") {
        found.emplace_back(start, i);
        start = i + 1;
      }
    // "()" and "(void)" have no parameters.
    if (start < end && !(start + 1 == end && tokens[start].text == "void")) found.emplace_back(start, end);
    return found;
  }
  size_t Offset(size_t token) const { return static_cast<size_t>(tokens[token].text.data() - text.data()); }
  bool Has(size_t from, size_t to, const Words& words) const {
    return std::any_of(tokens.begin() + static_cast<long>(from), tokens.begin() + static_cast<long>(to),
                       [&](const Token& token) { return words.count(token.text) > 0; });
  }

  std::string text;
  std::vector<Token> tokens;
  std::vector<std::string_view> includes;
  // A multimap, because overloads share a class and often a name.
  std::multimap<std::string, Member> members;  // by class: "Outer::Inner"
  std::set<std::string> classes;
  std::vector<std::pair<std::string, std::string>> bases;  // of each class, as scripts write them: "Outer.Inner"
  std::vector<Definition> definitions;

 private:
  // Of "#if" and its alternatives only one part is read.
  enum class Part { Read, Before, After };

  // Text to tokens, without comments.
  void Split() {
    std::vector<Part> parts;  // one for each open "#if"
    bool lineStart = true;
    for (size_t i = 0; i < text.size();) {
      const char c = text[i];
      if (c == '\n') lineStart = true;
      // Reading one past the end is allowed here: a std::string gives a null character there.
      if (isspace(static_cast<unsigned char>(c)) || (c == '\\' && text[i + 1] == '\n')) {
        ++i;
        continue;
      }
      if (text.compare(i, 2, "//") == 0) {
        i = LineEnd(i);
        continue;
      }
      if (text.compare(i, 2, "/*") == 0) {
        // For a comment without an end, find gives npos, which is cut to the size; the 2 then
        // leads past the end and the loop stops.
        i = std::min(text.size(), text.find("*/", i + 2)) + 2;
        continue;
      }
      if (c == '#' && lineStart) {
        const size_t end = LineEnd(i);
        Directive(std::string_view(text).substr(i, end - i), parts);
        i = end;
        continue;
      }
      lineStart = false;
      const size_t end = std::min(text.size(), TokenEnd(i));
      // With nested "#if" all the parts around a token have to be read. Directives are handled
      // either way, so includes in a part that is left out are listed too.
      if (std::all_of(parts.begin(), parts.end(), [](Part part) { return part == Part::Read; }))
        tokens.push_back({std::string_view(text).substr(i, end - i)});
      i = end;
    }
  }

  // A backslash takes the next character with it, so a directive goes on over continued lines.
  // That step can lead past the end, hence the min.
  size_t LineEnd(size_t i) const {
    while (i < text.size() && text[i] != '\n') i += text[i] == '\\' ? 2 : 1;
    return std::min(i, text.size());
  }

  void Directive(std::string_view line, std::vector<Part>& parts) {
    const size_t start = std::min(line.size(), line.find_first_not_of("# \t"));
    const std::string_view word = line.substr(start, line.find_first_of(" \t(<\"\\/", start) - start);
    // "if", "ifdef" and "ifndef" begin alike. Except for "#if 0" the first part is taken whatever
    // its condition. After "#if 0" it is the next alternative, and once a part was read the others
    // are left out.
    if (word.substr(0, 2) == "if") {
      parts.push_back(line.substr(start, 4) == "if 0" ? Part::Before : Part::Read);
    } else if (word.substr(0, 2) == "el" && !parts.empty()) {
      parts.back() = parts.back() == Part::Before ? Part::Read : Part::After;
    } else if (word == "endif" && !parts.empty()) {
      parts.pop_back();
    } else if (word == "include") {
      // An include in angle brackets has no quote: `open` is npos, `open + 1` wraps to 0, and
      // `close` is npos as well, so nothing is listed.
      const size_t open = line.find('"'), close = line.find('"', open + 1);
      if (close != std::string_view::npos) includes.push_back(line.substr(open + 1, close - open - 1));
    }
  }

  size_t TokenEnd(size_t i) const {
    const size_t start = i;
    // Quotes between digits, as in 1'000, belong to the number. Otherwise one would open a
    // character literal and swallow the code behind it.
    if (IsDigit(text[i])) {
      while (IsNamePart(text[i]) || text[i] == '.' || (text[i] == '\'' && IsNamePart(text[i + 1]))) ++i;
      return i;
    }
    while (IsNamePart(text[i])) ++i;
    if (i < text.size() && (text[i] == '"' || text[i] == '\'')) {
      const std::string_view prefix(text.data() + start, i - start);
      // Covers R as well as longer prefixes that end in it, such as u8R. Brackets and quotes
      // inside a raw text must not become tokens.
      const bool raw = !prefix.empty() && prefix.back() == 'R' && text[i] == '"';
      if (prefix.empty() || raw || prefix == "u8" || prefix == "u" || prefix == "U" || prefix == "L")
        return raw ? RawEnd(i) : QuoteEnd(i);
    }
    if (i > start) return i;
    // Other signs are cut into single characters. So ">>" gives two tokens, and each closes one
    // level of template arguments in Next.
    for (const std::string_view pair : {"::", "->", "&&"})
      if (text.compare(i, 2, pair) == 0) return i + 2;
    return i + 1;
  }
  // Without a closing quote the result lies past the end of the text; Split cuts it back.
  size_t QuoteEnd(size_t i) const {
    const char quote = text[i++];
    while (i < text.size() && text[i] != quote) i += text[i] == '\\' ? 2 : 1;
    return i + 1;
  }
  size_t RawEnd(size_t i) const {
    const size_t open = text.find('(', i);
    if (open == std::string::npos) return text.size();
    // For R"x(...)x" the end to look for is )x", with the delimiter taken from between the quote
    // and the bracket.
    const std::string close = ")" + text.substr(i + 1, open - i - 1) + "\"";
    const size_t end = text.find(close, open);
    return end == std::string::npos ? text.size() : end + close.size();
  }

  // False when the brackets don't match: then nothing of the file is understood.
  bool Pair() {
    std::vector<size_t> open;
    for (size_t i = 0; i < tokens.size(); ++i) {
      const std::string_view token = tokens[i].text;
      if (token == "(" || token == "[" || token == "{") open.push_back(i);
      if (token != ")" && token != "]" && token != "}") continue;
      // A closing bracket has to fit the one opened last; "( [ )" fails here.
      if (open.empty() || tokens[open.back()].text[0] != (token == ")" ? '(' : token == "]" ? '[' : '{')) return false;
      tokens[open.back()].mate = i;
      open.pop_back();
    }
    return open.empty();
  }

  // Past the end there seems to be a semicolon, so looking ahead, or one back from 0, needs no
  // check of its own.
  std::string_view At(size_t i) const { return i < tokens.size() ? tokens[i].text : std::string_view(";"); }

  // The place after a token, or after what its bracket holds. "<" opens a template's arguments where one can stand.
  size_t Next(size_t i) const {
    // A bracket is left through its partner. "<" counts as a template's when a name stands before
    // it and the matching ">" comes before a semicolon: in "map<int, set<int>>" the depth goes 1,
    // 2, 1, 0. In "a < b;" it never gets to 0, and the step is one token.
    if (tokens[i].mate) return tokens[i].mate + 1;
    if (tokens[i].text != "<" || i == 0 || !tokens[i - 1].IsName() || tokens[i - 1].text == "operator") return i + 1;
    int depth = 1;
    for (size_t k = i + 1; k < tokens.size(); k = tokens[k].mate ? tokens[k].mate + 1 : k + 1) {
      if (tokens[k].text == ";") break;
      depth += tokens[k].text == "<" ? 1 : tokens[k].text == ">" ? -1 : 0;
      if (depth == 0) return k + 1;
    }
    return i + 1;
  }
  // Finds the mark at the same level and not inside brackets. Without one the result lies past the
  // last token, which ends the loops of the callers.
  size_t After(size_t i, std::string_view mark) const {
    while (i < tokens.size() && tokens[i].text != mark) i = tokens[i].mate ? tokens[i].mate + 1 : i + 1;
    return i + 1;
  }

  // Declarations of a namespace, or of the class `path`.
  void ReadScope(size_t i, size_t end, const std::vector<std::string_view>& path) {
    while (i < end) i = ReadDeclaration(i, end, path, false);
  }

  // Reads one declaration and returns where the next begins. It goes token by token until one
  // tells what it is: a semicolon, a namespace, a function's bracket or a class's brace.
  size_t ReadDeclaration(size_t start, size_t end, const std::vector<std::string_view>& path, bool isTemplate) {
    const std::string_view first = At(start);
    if (first == "using" || first == "typedef" || first == "static_assert") return After(start, ";");
    // Jumps over the word and its colon.
    if (first == "public" || first == "protected" || first == "private") return start + 2;
    // "template" passes as a name, so Next takes the "<" behind it for that of its parameters.
    if (first == "template") return ReadDeclaration(Next(start + 1), end, path, true);
    bool isClass = false, isNamespace = false;
    for (size_t i = start; i < end; i = Next(i)) {
      const std::string_view token = tokens[i].text;
      if (token == ";") return i + 1;
      if (token == "namespace" || (token == "extern" && At(i + 1)[0] == '"')) isNamespace = true;
      if (token == "class" || token == "struct" || token == "union") isClass = true;
      // Braces of an enum or of an initial value hold no declarations, so all up to the semicolon
      // is left out.
      if (token == "enum" || token == "=") return After(i, ";");
      if (token == "operator") {  // its parameters come behind its sign, which may be "()"
        // In "operator()(int)" the parameters open three tokens behind the word; for other
        // operators the next "(" is looked for.
        i += At(i + 1) == "(" ? 3 : 1;
        while (i < end && tokens[i].text != "(") ++i;
        return i < end ? ReadFunction(start, i, end, path, isTemplate) : end;
      }
      // The bracket behind these words belongs to a type or a specifier and isn't that of a
      // function's parameters.
      if (token == "(" && !Words{"decltype", "alignas", "__attribute__", "explicit"}.count(At(i - 1)))
        return ReadFunction(start, i, end, path, isTemplate);
      if (token != "{") continue;
      if (isNamespace) {
        // The path stays the same, so classes are listed without their namespaces. Classes::Find
        // counts on that.
        ReadScope(i + 1, tokens[i].mate, path);
        return tokens[i].mate + 1;
      }
      // The loop goes on behind the class's body, as variables may follow up to the semicolon.
      if (isClass) ReadClass(start, i, path, isTemplate);
    }
    return end;
  }

  // `path` is a copy, so the name added here holds for this class's body and not for what comes
  // after it.
  void ReadClass(size_t start, size_t brace, std::vector<std::string_view> path, bool isTemplate) {
    // The name stands last before the bases: [[attributes]] alignas(8) Outer::Inner final : Base
    size_t nameEnd = start;
    while (nameEnd < brace && tokens[nameEnd].text != ":" && tokens[nameEnd].text != "final") nameEnd = Next(nameEnd);
    // Goes back from the end over names and "::" until a word like "struct" or a bracket stops it.
    // For "struct Outer::Inner : Base" both names join the path.
    size_t name = nameEnd;
    while (name > start && (tokens[name - 1].text == "::" || tokens[name - 1].IsName()) &&
           !typePrefixes.count(tokens[name - 1].text))
      --name;
    for (; name < nameEnd; ++name)
      if (tokens[name].IsName()) path.push_back(tokens[name].text);
    // A class template isn't listed, so a definition that names it finds no owner and gets no
    // hook.
    if (!isTemplate) classes.insert(Join(path));
    // : public Base, private space::Other<int>
    for (size_t i = nameEnd; i < brace; i = Next(i))
      if (tokens[i].IsName() && At(i + 1) != "::" && !tokens[i + 1].IsName())
        bases.emplace_back(Join(path, "."), tokens[i].text);
    ReadScope(brace + 1, tokens[brace].mate, path);
  }

  size_t ReadFunction(size_t start, size_t open, size_t end, const std::vector<std::string_view>& path,
                      bool isTemplate) {
    const size_t close = tokens[open].mate;
    // One word alone before the bracket is a constructor if it is the class's name. Otherwise it
    // is taken for a macro such as TEST_F(A, B), which is jumped over with its body.
    const bool isMacro = start + 1 == open && (path.empty() || tokens[start].text != path.back());
    if (isMacro) return At(close + 1) == "{" ? tokens[close + 1].mate + 1 : close + 1;

    bool fit = !isTemplate && !Has(start, open, unfitWords);
    size_t i = close + 1, trailing = 0;
    // Looks at what stands between the parameters and the body. Words other than those known here
    // make the method unfit, except within a return type behind "->".
    for (; i < end && tokens[i].text != "{"; i = Next(i)) {
      const std::string_view token = tokens[i].text;
      if (token == ";") break;
      // For "= 0", "= default" and further declarators. One is taken off so that `i` stands on the
      // semicolon, as it does after the break above.
      if (token == "=" || token == ",") {
        i = After(i, ";") - 1;
        break;
      }
      if (token == "->") trailing = i + 1;
      if (token == ":") {  // a constructor's members
        fit = false;
        // In ": a(1), b{2} {" each round goes to a member's bracket and jumps over it. Without
        // this the brace of b{2} would pass for the body.
        do {
          for (++i; i < end && tokens[i].text != "(" && tokens[i].text != "{";) i = Next(i);
          if (i >= end) return end;
          i = Next(i);
          while (At(i) == ".") ++i;
        } while (At(i) == ",");
        break;
      }
      if (!trailing && token != "const" && token != "noexcept" && token != "(" && token != "override" &&
          token != "final")
        fit = false;
    }
    if (i >= end) return end;

    const std::string_view name = tokens[open - 1].text;
    // Within a class both declarations and bodies become members. Outside, just a definition with
    // a body is of use.
    if (!path.empty()) {
      members.emplace(Join(path), Member{name, Parameters(open).size(), Has(start, open, {"static"}), fit});
    } else if (At(i) == "{" && fit && tokens[open - 1].IsName()) {
      Define(start, open, i, trailing);
    }
    return At(i) == "{" ? tokens[i].mate + 1 : i + 1;
  }

  void Define(size_t start, size_t open, size_t brace, size_t trailing) {
    Definition definition{{}, tokens[open - 1].text, open, brace, false, false};
    // Goes back over "Outer::Inner::" two tokens at a time. Afterwards `i` is at the first name of
    // the path, and what is left before it is the return type.
    size_t i = open - 1;
    for (; i >= start + 2 && tokens[i - 1].text == "::" && tokens[i - 2].IsName(); i -= 2)
      definition.path.insert(definition.path.begin(), tokens[i - 2].text);
    const bool isConstructor = definition.path.empty() || definition.path.back() == definition.name;
    // Also leaves out free functions and destructors, which end up with an empty path, and
    // whatever has no return type.
    if (isConstructor || i == start || tokens[i - 1].text == "::") return;
    while (start < i && tokens[start].text == "[") start = Next(start);
    // With "auto Foo::Get() -> int" the type is read behind the arrow.
    const size_t type = trailing ? trailing : start, typeEnd = trailing ? brace : i;
    // The hook asks for the type of a call to this very method, which isn't known yet where it is
    // deduced from the body.
    if (Has(type, typeEnd, {"auto"})) return;
    definition.returnsNothing = typeEnd == type + 1 && tokens[type].text == "void";
    definition.isRoutine = Has(brace, tokens[brace].mate, {"co_await", "co_return", "co_yield"});
    definitions.push_back(std::move(definition));
  }

 public:
  static std::string Join(const std::vector<std::string_view>& path, std::string_view mark = "::") {
    std::string joined;
    for (const std::string_view part : path) joined.append(joined.empty() ? "" : mark).append(part);
    return joined;
  }
};

// The classes of a source: its own, then those of its headers, read as far as needed.
class Classes {
 public:
  // Keeps a pointer to the source, which therefore has to outlive this object.
  Classes(const Source& source, const fs::path& file, fs::path root) : root(std::move(root)) { Queue(source, file); }

  // The class that a definition names, its members and all; null when it isn't found. `path` loses its namespaces.
  const Source* Find(std::vector<std::string_view>& path) {
    // Goes through the sources in the order they became known. In each the whole path is tried
    // first and then shorter ends of it: for ns::Foo first "ns::Foo" and then "Foo", which is how
    // classes are listed. Another header is read when the known ones are used up.
    for (size_t next = 0;; ++next) {
      for (size_t i = 0; i < path.size(); ++i)
        if (const std::vector<std::string_view> inner(path.begin() + static_cast<long>(i), path.end());
            next < known.size() && known[next]->classes.count(Source::Join(inner))) {
          path = inner;
          return known[next];
        }
      if (next + 1 >= known.size() && !ReadHeader()) return nullptr;
    }
  }
  const std::set<fs::path>& Headers() const { return headers; }

 private:
  void Queue(const Source& source, const fs::path& file) {
    known.push_back(&source);
    for (const std::string_view include : source.includes) {
      const fs::path beside = file.parent_path() / include;
      // Looks beside the file first and then below the root.
      const fs::path header = fs::exists(beside) ? beside : root / include;
      // The engine's classes have no hooks.
      if (include.substr(0, 7) != "engine/" && fs::exists(header)) waiting.push_back(header.lexically_normal());
    }
  }
  bool ReadHeader() {
    while (next < waiting.size()) {
      const fs::path header = waiting[next++];
      // A header that was read before is passed over, which also ends circles of includes.
      if (!headers.insert(header).second) continue;
      owned.push_back(std::make_unique<Source>(header));
      Queue(*owned.back(), header);
      return true;
    }
    return false;
  }

  fs::path root;
  std::vector<const Source*> known;
  // Held by pointer, so that the sources stay in place while the vector grows: `known` and the
  // tokens point to them.
  std::vector<std::unique_ptr<Source>> owned;
  std::vector<fs::path> waiting;
  size_t next = 0;
  std::set<fs::path> headers;
};

// Offsets refer to the text as it was read. With length 0 the text is put in and nothing is
// replaced.
struct Change {
  size_t offset, length;  // of what is replaced
  std::string text;
};

// The names of a method's parameters; those without one get one. False when one of them is of an unusual form.
bool NameParameters(const Source& source, const Definition& method, std::vector<std::string>& names,
                    std::vector<Change>& changes) {
  for (auto [from, to] : source.Parameters(method.open)) {
    while (source.tokens[from].text == "[") from = source.tokens[from].mate + 1;
    // A default value is cut off at its "=", so the name is the last token before it.
    for (size_t i = from; i < to; ++i)
      if (source.tokens[i].text == "=") to = i;
    // Arrays, "auto" and parameter packs are refused; "." finds the dots of a pack.
    if (from >= to || source.Has(from, to, {"auto", "[", "."})) return false;
    const Token& last = source.tokens[to - 1];
    // "Foo f" has a type before its last word, so f is the name. "const Foo", "unsigned int" and
    // "std::string" have none and get "hook" with the parameter's index.
    bool typed = false;  // something before the last word is a type by itself
    for (size_t i = from; i + 1 < to; ++i) typed |= !typePrefixes.count(source.tokens[i].text);
    const bool named = typed && last.IsName() && !typeWords.count(last.text) && !typePrefixes.count(last.text) &&
                       source.tokens[to - 2].text != "::";
    // For instance a pointer to a function, whose name stands in the middle.
    if (last.text == ")") return false;
    names.emplace_back(named ? std::string(last.text) : "hook" + std::to_string(names.size()));
    // Goes directly behind the last token, so "int" becomes "int hook0" and the hook can pass it
    // on.
    if (!named) changes.push_back({source.Offset(to - 1) + last.text.size(), 0, " " + names.back()});
    // Such a name would hide the method or its class in the call that HookText writes.
    if (names.back() == method.name || names.back() == method.path.back()) return false;
  }
  return true;
}

// What hook.h explains.
std::string HookText(const Definition& method, bool isStatic, const std::vector<std::string>& names) {
  // The innermost class name is enough, as the text stands inside one of its methods.
  const std::string self(method.path.back()), name(method.name);
  std::string args, types, kept, passed;
  for (size_t i = 0; i < names.size(); ++i) {
    const std::string comma = i ? ", " : "";
    args += comma + "HOOK_ARG(" + std::to_string(i) + ", " + names[i] + ")";
    types += ", HOOK_TYPE(decltype(" + names[i] + "))";
    kept += comma + (method.isRoutine ? "HOOK_LASTING(" : "HOOK_KEPT(") + names[i] + ")";
    passed += ", " + names[i];
  }
  // Naming the class in the call keeps it from going to an override in a derived class. For
  // Foo::Bar(int a) it reads static_cast<Foo*>(hookSelf)->Foo::Bar(HOOK_ARG(0, a)).
  const std::string call = "static_cast<" + self + "*>(hookSelf)->" + self + "::" + name + "(" + args + ")";
  const std::string run = "HookRun<" + kept + ">(hookEntry, " + (isStatic ? "nullptr" : "this") + passed + ")";

  // The braces around it all keep names like hookEntry out of the method's own body. The text has
  // no line break.
  std::string text = "{ using HookResult = " + (method.returnsNothing ? "void" : "decltype(" + call + ")");
  text += "; struct HookCall { HOOK_CALL { " + (method.returnsNothing ? call : "HOOK_TAKE(" + call + ")") + "; } }; ";
  text += "HOOK_ENTRY hookEntry{nullptr, \"" + Source::Join(method.path, ".") + "." + name + "\", HookCall::Call, ";
  text += "HookTypes<" + (isStatic ? "void" : self) + ", HOOK_TYPE(HookResult)" + types + ">(), ";
  text += (isStatic ? "false" : "HOOK_TRACKED(" + self + ")") + (method.isRoutine ? ", true" : ", false") +
          "}; if (hookEntry.patch) [[unlikely]] ";
  // If the run gives false or null the method's own body follows. Otherwise the method ends here
  // with the patch's result. A coroutine has to use co_return, since a plain return isn't allowed
  // in one.
  if (method.returnsNothing)
    text += "if (" + run + ") return;";
  else if (method.isRoutine)
    text += "if (void* made = " + run + ") { co_await HookGive<HookResult>(made); co_return; }";
  else
    text += "if (void* made = " + run + ") return HookGive<HookResult>(made);";
  return text + " }";
}

// Unchanged files keep their time, so that nothing is compiled again.
void WriteChanged(const fs::path& file, const std::string& text) {
  std::stringstream old;
  old << std::ifstream(file, std::ios::binary).rdbuf();
  // A missing file reads as empty, so its existence is checked separately; otherwise an empty text
  // would never create it.
  if (!fs::exists(file) || old.str() != text) std::ofstream(file, std::ios::binary) << text;
}

// What a class declares itself hides what its bases have under that name. With a hook scripts find it anyway.
class Families {
 public:
  void Read(const Source& source) {
    // Names are copied into strings here, because the source is gone after the call in WriteBases.
    for (const auto& [name, base] : source.bases) bases[name].insert(base);
    for (const auto& [name, member] : source.members) methods[Dotted(name)].emplace(member.name);
    // Also enters classes without methods, so that Pairs knows that they exist.
    for (const std::string& name : source.classes) methods[Dotted(name)];
  }
  // Pairs of a class and a base, and of a method that hides another and nothing.
  std::string Pairs() const {
    std::string text;
    for (const auto& [name, parents] : bases)
      for (const std::string& base : parents) {
        // Bases that weren't read, such as those of the standard library, are left out. If B and
        // its base A both have Run, the pairs are "B", "A" and then "B.Run", "".
        if (name == base || !methods.count(base)) continue;
        text += "    \"" + name + "\", \"" + base + "\",\n";
        if (!methods.count(name)) continue;
        for (const std::string& method : methods.at(name))
          if (Has(base, method)) text += "    \"" + name + "." + method + "\", \"\",\n";
      }
    return text;
  }

 private:
  static std::string Dotted(std::string name) {
    for (size_t at; (at = name.find("::")) != std::string::npos;) name.replace(at, 2, ".");
    return name;
  }
  bool Has(const std::string& name, const std::string& method) const {
    if (!methods.count(name)) return false;
    // Looks in the class itself first and then up through its bases, so a method hidden several
    // levels above is found too.
    if (methods.at(name).count(method)) return true;
    const auto parents = bases.find(name);
    return parents != bases.end() &&
           std::any_of(parents->second.begin(), parents->second.end(),
                       [&](const std::string& base) { return base != name && Has(base, method); });
  }

  std::map<std::string, std::set<std::string>> bases, methods;  // by class
};

void WriteBases(const fs::path& root, const fs::path& file) {
  Families families;
  for (const fs::directory_entry& entry : fs::recursive_directory_iterator(root)) {
    // Relative and with forward slashes, so that the comparison with "engine/" works on each
    // platform.
    const std::string name = entry.path().lexically_relative(root).generic_string();
    const fs::path kind = entry.path().extension();
    // The engine's classes have no hooks.
    if (name.substr(0, 7) != "engine/" && (kind == ".h" || kind == ".cpp")) families.Read(Source(entry.path()));
  }
  // Declared extern first, as a constant array would otherwise be visible in its own file alone. A
  // null pointer marks the end.
  WriteChanged(file, "extern const char* const classBases[];\nconst char* const classBases[] = {\n" + families.Pairs() +
                         "    nullptr};\n");
}

}  // namespace

int main(int count, char** words) {
  if (count == 3) {
    WriteBases(words[1], words[2]);
    return 0;
  }
  if (count != 4) {
    std::cerr << "hooks SOURCE COPY ROOT\nhooks ROOT BASES\n";
    return 2;
  }
  const fs::path file = words[1], copy = words[2], root = words[3];
  const Source source(file);
  Classes classes(source, file, root);
  // Relative, so that working trees share their compiled files.
  const std::string line = " \"" + fs::relative(file).generic_string() + "\"\n";

  std::vector<Change> changes;
  // Headers beside the source are not beside the copy.
  for (const std::string_view include : source.includes)
    if (const fs::path beside = file.parent_path() / include; fs::exists(beside))
      changes.push_back({static_cast<size_t>(include.data() - source.text.data()), include.size(),
                         fs::relative(beside, root).generic_string()});
  // A copy, because Find takes the namespaces off its path.
  for (Definition method : source.definitions) {
    const Source* owner = classes.Find(method.path);
    std::vector<std::string> names;
    // Kept apart until the method is known to get a hook, so that a refused one leaves its
    // parameters as they are.
    std::vector<Change> added;
    if (!owner || !NameParameters(source, method, names, added)) continue;
    // -1 until a declaration is found, then 0 or 1.
    int isStatic = -1;
    bool fit = true;
    const auto [first, last] = owner->members.equal_range(Source::Join(method.path));
    for (auto member = first; member != last; ++member) {
      if (member->second.name != method.name || member->second.parameters != names.size()) continue;
      // Overloads are told apart by the number of parameters alone. If several have the same
      // number, all have to be fit and agree on being static, or it isn't clear which is meant and
      // there is no hook.
      fit &= member->second.fit && (isStatic < 0 || isStatic == member->second.isStatic);
      isStatic = member->second.isStatic;
    }
    if (!fit || isStatic < 0) continue;
    // The rest of the line keeps its number and its columns.
    const size_t place = source.Offset(method.brace) + 1;
    // On the first line rfind gives npos, and adding 1 makes that 0.
    const size_t lineStart = source.text.rfind('\n', place - 1) + 1;
    const std::string number =
        "\n#line " +
        std::to_string(1 + std::count(source.text.begin(), source.text.begin() + static_cast<long>(place), '\n'));
    // The hook and the rest of the line get the same number. The spaces bring what follows the
    // brace back to its column: with the brace in column 20 there are 20 of them.
    added.push_back(
        {place, 0,
         number + "\n" + HookText(method, isStatic, names) + number + "\n" + std::string(place - lineStart, ' ')});
    changes.insert(changes.end(), added.begin(), added.end());
  }

  // The copy is put together in one pass from front to back, so changes have to come in the order
  // of their places.
  std::sort(changes.begin(), changes.end(), [](const Change& a, const Change& b) { return a.offset < b.offset; });

  std::string made = "#include \"engine/script/hook.h\"\n#line 1" + line;
  size_t done = 0;
  for (const Change& change : changes) {
    // Takes over the text up to the change, adds the new text and goes on behind what it replaces.
    made.append(source.text, done, change.offset - done).append(change.text);
    done = change.offset + change.length;
  }
  made.append(source.text, done);

  fs::create_directories(copy.parent_path());
  // A make rule with the copy as its target; the source and the headers read are what it depends
  // on. Unlike the copy it is written on each run.
  std::ofstream list(copy.string() + ".d");
  list << copy.string() << ": " << file.string();
  for (const fs::path& header : classes.Headers()) list << " \\\n  " << header.string();
  list << "\n";
  WriteChanged(copy, made);
  return 0;
}
