#pragma once

#include <string>

// What a server may keep of a password: enough to know it again, and not enough to tell it.
namespace Passwords {

std::string Seal(const std::string& password);
bool Fits(const std::string& sealed, const std::string& password);  // never an account without one

}  // namespace Passwords
