#pragma once

// A host name whose look-up waits until BeFound is called. Then it has two addresses, both of this machine.
namespace FarServer {

constexpr const char* Name = "far.test";

void BeFound();

}  // namespace FarServer
