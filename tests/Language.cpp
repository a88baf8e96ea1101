#include <cstdlib>

// Tests expect an English phone, whatever the language of this machine. The programs that they start inherit this setting.
[[maybe_unused]] static const int s_IsSet = setenv("LC_ALL", "C.UTF-8", 1);
