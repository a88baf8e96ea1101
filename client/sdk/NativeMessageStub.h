#pragma once

#include <string_view>

// Does nothing: there are no native message boxes on this platform.
class NativeMessageStub {
public:
    static void ShowMessage(std::string_view, std::string_view) {}
};
