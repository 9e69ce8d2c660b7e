#include "Nasty.h"

#include <cstdarg>

#if 0
int nasty::Outer::Broken( {
#endif

/* int nasty::Outer::Comment() { */
// int nasty::Outer::Comment() {

namespace nasty {
namespace {

class Local {
 public:
  int Number();
  int number = 5;
};
int Local::Number() { return number; }

const char* const table[][2] = {{"{", "}"}, {R"x(")" { R"y( )x", "\"{"}};
int Free(int x) { return x; }
struct Pair {
  int a, b;
} pair{1, 2};

}  // namespace

template <class T>
T Box<T>::Get() {
  return value;
}
template <>
int Box<int>::Get() {
  return value + 1;
}

Outer::Outer(int number) : number(number), text{std::string("a") + table[0][0]} { this->text += '{'; }
Outer::~Outer() {}
bool Outer::operator==(const Outer& other) const { return text == other.text; }
bool Outer::operator()(int x) const { return x < number; }
Outer::operator bool() const { return number > 0; }
Outer& Outer::operator+=(int x) {
  number = number + x;
  return *this;
}

const std::string& Outer::Text() const noexcept { return text; }

int Outer::Inner::Depth() const { return depth; }
int Outer::Inner::Zero() { return 0; }
int Outer::Inner::Core::Heart(int) { return 42; }
Outer::Alias Outer::Table() { return {{"a", {1'000, 0x2}}}; }
auto Outer::Table(int rows) -> std::map<std::string, std::vector<int>> {
  return {{"b", std::vector<int>(static_cast<size_t>(rows))}};
}
auto Outer::Trailing(int x) -> int { return x << 1; }
int Outer::Unnamed(int, const std::string&, unsigned, std::vector<int>, const Alias&, Colour) { return 6; }
int Outer::Defaults(int a, std::string b, char c) const { return a + static_cast<int>(b.size()) + (c == '}'); }
int Outer::Array(int list[2]) { return list[1]; }
int Outer::Function(int (*function)(int), std::function<int(int, int)> other) { return other(function(1), 2); }
int Outer::Many(int count, ...) { return count; }
template <class T>
int Outer::Template(T value) {
  return static_cast<int>(value);
}
int Outer::Lambdas(std::vector<int> list) {
  const auto add = [sum = 0](int x) mutable { return sum += x; };
  int total = 0;
  for (auto once = add; const int x : list) total = once(x);
  struct Helper {
    int Number() { return 1; }
  };
  return total + Helper().Number();
}
int Outer::Words() {
  return static_cast<int>(std::string_view(R"({"}{)"
                                           "}" /* } */)
                              .size() +
                          sizeof(u8R"x()")x"));
}
#ifdef NASTY_NEVER_DEFINED
int Outer::Branches(bool wide) {
#else
int Outer::Branches(bool wide) {
#endif
  return wide ? 2 : 1;
}
int Outer::Own(int Own) { return Own; }
int Outer::Right() && { return 1; }
constexpr int Outer::Constant() const { return 1; }
void Outer::Never() { throw Constant(); }
int Outer::Try(int x) try { return x; } catch (...) {
  return 0;
}
std::unique_ptr<int> Outer::Move(std::unique_ptr<int> a, int&& b) {
  *a += b;
  return a;
}
int Outer::数(int 个) { return 个 * 2; }
int Outer::Same(int x) { return x; }
int Outer::Same(double) { return 2; }
int Outer::Hidden(Colour colour) { return colour == Colour::Green; }

// Uses what would otherwise be unused.
int UseAll() {
  Outer outer;
  const auto plain = [](int x) { return Free(x); };
  int list[] = {1, 2};
  return Local().Number() + Box<int>().Get() + outer.Array(list) + outer.Function(plain, std::plus<>()) + pair.a +
         outer.Template(1.5) + outer.Lambdas({1, 2});
}

}  // namespace nasty
