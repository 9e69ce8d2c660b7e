// What the build puts behind the opening brace of every method of the game, so that patch scripts can replace and call
// it. No one writes this by hand: tools/hooks does.
#pragma once

#include <type_traits>
#include <utility>

class Tracked;

// Gets the address of a method's result and how to free that; null for `free` when the result is a reference.
using HookTake = void(void* context, void* result, void (*free)(void*));

// One method. All of them stand side by side in a section of the program, so none needs to be registered.
struct Hook {
  class Patch* patch;  // null: the method runs as it is written
  const char* name;    // "BuyUI.Show"
  // Calls exactly this method. `args` are addresses: of the values, or of what references refer to.
  void (*call)(void* self, void** args, HookTake* take, void* context);
  const char* types;  // of the class, the result and each parameter, in the compiler's words
  bool tracked;       // the class is one that a Ref can hold
  bool isCoroutine;   // its parameters live on in it

  // The address of the patch's result, of anything for a method without one; null when the method itself is to run.
  void* Run(const void* self, void** args) noexcept;
};

template <class... Types>
constexpr const char* HookTypes() {
  return __PRETTY_FUNCTION__;
}

// The rest keeps the compiler's work and the code small. Small values are passed on as copies: a parameter whose
// address is taken could not stay in a register, patched or not.
template <bool isPlain>
struct HookCopies {
  template <class T>
  using Of = T&;
};
template <>
struct HookCopies<true> {
  template <class T>
  using Of = T;
};
// Enumerations go by their numbers.
template <class T, bool isEnum = __is_enum(T)>
struct HookPlain {
  using Type = T;
};
template <class T>
struct HookPlain<T, true> {
  using Type = __underlying_type(T);
};

#define HOOK_RARE __attribute__((noinline, cold, nodebug, no_sanitize("all")))
#define HOOK_ENTRY __attribute__((used, section("hooks"))) static constinit Hook
#define HOOK_CALL \
  HOOK_RARE __attribute__((optnone)) static void Call(void* hookSelf, void** hookArgs, HookTake* hookTake, void* hookTo)
#define HOOK_TAKE(call) HookHand<HookResult>(call, hookTake, hookTo)
#define HOOK_ARG(index, name) \
  static_cast<decltype(name)&&>(*static_cast<__remove_reference_t(decltype(name))*>(hookArgs[index]))
#define HOOK_LASTING(name) decltype(name)&
#define HOOK_KEPT(name) HookCopies<__is_trivially_copyable(decltype(name))>::Of<decltype(name)>
#define HOOK_TYPE(type) typename HookPlain<type>::Type
#define HOOK_TRACKED(name) __is_base_of(::Tracked, name)

// Never defined: they let the text of a call stand where only its type is asked for.
extern void* hookSelf;
extern void** hookArgs;

template <class... Kept>
HOOK_RARE void* HookRun(Hook& hook, const void* self, Kept... args) {
  void* list[sizeof...(Kept) + 1] = {(void*)&args...};
  return hook.Run(self, list);
}

// Results that can be neither copied nor moved stay out of the scripts' reach.
template <class Result>
constexpr bool HookMoves = std::is_reference_v<Result> || std::is_move_constructible_v<Result>;

template <class Result>
HOOK_RARE void HookHand(Result&& result, HookTake* take, void* to) {
  if constexpr (std::is_reference_v<Result>)
    take(to, (void*)&result, nullptr);
  else if constexpr (HookMoves<Result>)
    take(to, (void*)new Result(static_cast<Result&&>(result)), [](void* made) { delete static_cast<Result*>(made); });
}

template <class Result>
HOOK_RARE Result HookGive(void* made) {
  if constexpr (HookMoves<Result>)
    return static_cast<Result&&>(*static_cast<std::remove_reference_t<Result>*>(made));
  else
    __builtin_trap();
}

// Static methods that a macro makes are out of the build's sight. The macro puts their hook behind the brace:
//   static void Ring##name(int times) { HOOK("Bell.Ring" #name, Ring##name, times) ... }
#define HOOK(text, method, ...)                                                                     \
  HOOK_ENTRY hookEntry{nullptr, text, HookOf<&method>::Call, HookOf<&method>::types, false, false}; \
  if (hookEntry.patch && HookOf<&method>::Run(hookEntry __VA_OPT__(, ) __VA_ARGS__)) [[unlikely]]   \
    return;
template <auto method>
struct HookOf;
template <class... Parameters, void (*method)(Parameters...)>
struct HookOf<method> {
  static constexpr const char* types = HookTypes<void, void, typename HookPlain<Parameters>::Type...>();
  HOOK_RARE static void Call(void*, void** args, HookTake*, void*) {
    [&]<size_t... i>(std::index_sequence<i...>) {
      method(static_cast<Parameters&&>(*static_cast<std::remove_reference_t<Parameters>*>(args[i]))...);
    }(std::index_sequence_for<Parameters...>());
  }
  HOOK_RARE static bool Run(Hook& hook, Parameters&... args) {
    void* list[] = {(void*)&args..., nullptr};
    return hook.Run(nullptr, list);
  }
};
