// HOOK for methods with a result. It stands apart from hook.h, as all of the game is compiled again after a change
// there.
#pragma once

#include "engine/script/hook.h"

// Goes at the top of a function's body. When Run gives null, that body goes on as usual; otherwise
// HookGive makes the return value from what Run handed over.
#define HOOK_WITH_RESULT(text, method, ...)                                                         \
  HOOK_ENTRY hookEntry{nullptr, text, HookOf<&method>::Call, HookOf<&method>::types, false, false}; \
  if (hookEntry.patch) [[unlikely]]                                                                 \
    if (void* made = HookOf<&method>::Run(hookEntry __VA_OPT__(, ) __VA_ARGS__))                    \
      return HookGive<decltype(method(__VA_ARGS__))>(made);

// Fits plain functions and static methods, which have no object; that's why Call leaves its first
// argument unnamed and Run passes null for it.
template <class Result, class... Parameters, Result (*method)(Parameters...)>
struct HookOf<method> {
  static constexpr const char* types = HookTypes<void, Result, typename HookPlain<Parameters>::Type...>();
  HOOK_RARE static void Call(void*, void** args, HookTake* take, void* to) {
    [&]<size_t... i>(std::index_sequence<i...>) {
      HookHand<Result>(
          method(static_cast<Parameters&&>(*static_cast<std::remove_reference_t<Parameters>*>(args[i]))...), take, to);
    }(std::index_sequence_for<Parameters...>());
  }
  HOOK_RARE static void* Run(Hook& hook, Parameters&... args) {
    // The closing null also keeps the array from being empty for a function without parameters.
    void* list[] = {(void*)&args..., nullptr};
    return hook.Run(nullptr, list);
  }
};
