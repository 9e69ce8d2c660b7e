// Who tells of an exception that was caught. It is asked on the thread that caught it; false: the log gets a line.
#pragma once

#include <exception>
#include <string_view>

inline bool (*TellFault)(std::string_view place, const std::exception* fault) = nullptr;
