#pragma once

// LuaJIT hashes keys differently in every run, so that `pairs` goes through a table in another order. With --seed, runs
// have to be the same.
namespace TableOrder {

// Starts the program anew without address space layout randomization, if this process still has that and the system allows
// the change: keys that are tables, functions or userdata are hashed by address. To be called before anything else: the new
// process can't read again what came from a pipe.
void KeepAddresses();

// In states that are made from now on, `pairs` goes through the same keys, texts or numbers, in the same order in every run.
void KeepTheSame();

}  // namespace TableOrder
