#include "engine/script/hook.h"
void* Hook::Run(const void*, void**) noexcept { return nullptr; }
