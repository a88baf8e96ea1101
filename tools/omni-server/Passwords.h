#pragma once

#include <string>

// Hashes passwords with a salt, so that a server can check them, but doesn't store them.
namespace Passwords {

std::string Seal(const std::string& password);
bool Fits(const std::string& sealed, const std::string& password);  // false for an account without a password

}  // namespace Passwords
