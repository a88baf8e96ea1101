#pragma once

#include <memory>
#include <span>
#include <string_view>

// The RC4 cipher: XORs bytes with an endless stream that is made from a key. The same stream restores them. Only for
// peers that use it: RC4 is easily broken.
class RC4 {
public:
    RC4();
    ~RC4();

    // Goes to the beginning of this key's stream. Throws a RangeError when the key is empty. Of a key, only the first 256 bytes count.
    void SetKey(std::string_view key);
    // Encrypts or decrypts the bytes in place. The next call goes on in the stream where this one stopped.
    void Crypt(std::span<char> bytes);

private:
    struct KEY;
    std::unique_ptr<KEY> _key;
};
