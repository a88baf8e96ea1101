#pragma once

#include <memory>
#include <span>
#include <string_view>

// The RC4 cipher: bytes are combined with an endless stream that a key begins. The same again gives the bytes back. For
// peers who speak it; it keeps no secret from anybody who wants to know.
class RC4 {
public:
    RC4();
    ~RC4();

    // To the beginning of this key's stream. Throws a RangeError when the key is empty; of a long one 256 bytes count.
    void SetKey(std::string_view key);
    // In place. The next call goes on where this one stopped.
    void Crypt(std::span<char> bytes);

private:
    struct KEY;
    std::unique_ptr<KEY> _key;
};
