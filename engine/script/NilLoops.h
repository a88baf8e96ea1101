#pragma once

#include <string_view>

// Whether this source has a loop such as `for _ in nil do` or `for _ in (nil):All() do`. It could only fail when it runs, but the
// script library looks for the name of what it goes through, and reads memory that isn't there.
bool LoopsOverNil(std::string_view source);

inline constexpr char LoopOverNil[] = "there is nothing to loop over: the list behind 'in' begins with nil";
