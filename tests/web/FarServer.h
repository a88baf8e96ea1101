#pragma once

// A name that takes as long to be found as a test wants, and then stands for two addresses of this machine.
namespace FarServer {

constexpr const char* Name = "far.test";

void BeFound();

}  // namespace FarServer
