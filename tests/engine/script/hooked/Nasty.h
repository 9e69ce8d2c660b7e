// C++ that is hard to read without a compiler.
#pragma once

#include <functional>
#include <map>
#include <string>
#include <vector>

// Expands to nothing, so a line such as NASTY_FIELDS(a) in the class vanishes and needs no
// semicolon. A reader that doesn't expand macros sees a call that runs straight into the next
// declaration.
#define NASTY_FIELDS(...)
// Holds an opening brace that nothing on the line closes. Counting braces without regard to macro
// definitions goes wrong by one from here on.
#define NASTY_BRACE {
namespace nasty {

enum class Colour { Red, Green };

template <class T>
class Box {
 public:
  T Get();
  T value{};
};

class alignas(16) Outer final {
 public:
  using Alias = std::map<std::string, std::vector<int>>;
  struct Inner {
    int depth = 3;
    int Depth() const;
    static int Zero();
    class Core {
     public:
      int Heart(int);
    };
  };

  explicit Outer(int number = 1);
  Outer(const Outer&) = default;
  ~Outer();
  NASTY_FIELDS(number, text)
  const std::string& Text() const noexcept;
  NASTY_FIELDS(a)
  bool operator==(const Outer& other) const;
  bool operator()(int x) const;
  explicit operator bool() const;
  Outer& operator+=(int x);
  static Alias Table();
  static Alias Table(int rows);
  auto Trailing(int x) -> int;
  auto Deduced() { return 1; }
  int Unnamed(int, const std::string&, unsigned, std::vector<int>, const Alias&, Colour);
  // The brackets inside "){" and '}' are text, not structure, and the < is a comparison, not a
  // template. Its true becomes 1 as the default of a.
  int Defaults(int a = (1 < 2), std::string b = "){", char c = '}') const;
  int Array(int list[2]);
  int Function(int (*function)(int), std::function<int(int, int)> other);
  int Many(int count, ...);
  template <class T>
  int Template(T value);
  [[nodiscard]] int Lambdas(std::vector<int> list);
  int Words();
  int Branches(bool wide);
  int Own(int Own);
  int Right() &&;
  constexpr int Constant() const;
  [[noreturn]] void Never();
  int Try(int x);
  std::unique_ptr<int> Move(std::unique_ptr<int> a, int&& b);
  int 数(int 个);
  int Same(int x);
  // May stand beside the member of the same name only because the parameter type differs: Same(1)
  // takes the member, Same(1.0) this one.
  static int Same(double x);
  volatile int number;
  std::string text;

 private:
  static int Hidden(Colour colour);
};

}  // namespace nasty
