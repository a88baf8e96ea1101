#include "engine/device/CredentialStore.h"

#include "engine/base/Files.h"
#include "engine/base/Json.h"
#include "engine/device/Folders.h"
#include "engine/device/StoredValues.h"
#include "engine/log/Log.h"

#include <chrono>
#include <exception>
#include <memory>
#include <openssl/crypto.h>
#include <openssl/evp.h>
#include <openssl/rand.h>
#include <stdexcept>

namespace CredentialStore {
namespace {

// A stored file is the nonce, the tag, and the encrypted JSON object of all texts.
constexpr int KeySize = 32, NonceSize = 12, TagSize = 16;

using Cipher = std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)>;

void Check(int result, const char* what) {
    if (result != 1)
        throw std::runtime_error(what);
}

unsigned char* Bytes(std::string& text) { return reinterpret_cast<unsigned char*>(text.data()); }
const unsigned char* Bytes(std::string_view text) { return reinterpret_cast<const unsigned char*>(text.data()); }

std::string Random(int size) {
    std::string bytes(size, '\0');
    Check(RAND_bytes(Bytes(bytes), size), "no random numbers");
    return bytes;
}

std::string Encrypt(const std::string& key, std::string_view text) {
    const Cipher cipher(EVP_CIPHER_CTX_new(), EVP_CIPHER_CTX_free);
    const std::string nonce = Random(NonceSize);
    std::string tag(TagSize, '\0'), body(text.size(), '\0');
    int length = 0;
    Check(EVP_EncryptInit_ex(cipher.get(), EVP_aes_256_gcm(), nullptr, Bytes(key), Bytes(nonce)), "no cipher");
    Check(EVP_EncryptUpdate(cipher.get(), Bytes(body), &length, Bytes(text), text.size()), "cannot encrypt");
    Check(EVP_EncryptFinal_ex(cipher.get(), Bytes(body) + length, &length), "cannot encrypt");
    Check(EVP_CIPHER_CTX_ctrl(cipher.get(), EVP_CTRL_GCM_GET_TAG, TagSize, tag.data()), "cannot encrypt");
    return nonce + tag + body;
}

std::string Decrypt(const std::string& key, std::string_view file) {
    if (file.size() < NonceSize + TagSize || key.size() != KeySize)
        throw std::runtime_error("it is cut off");
    const Cipher cipher(EVP_CIPHER_CTX_new(), EVP_CIPHER_CTX_free);
    std::string tag(file.substr(NonceSize, TagSize));
    const std::string_view body = file.substr(NonceSize + TagSize);
    std::string text(body.size(), '\0');
    int length = 0;
    Check(EVP_DecryptInit_ex(cipher.get(), EVP_aes_256_gcm(), nullptr, Bytes(key), Bytes(file)), "no cipher");
    Check(EVP_DecryptUpdate(cipher.get(), Bytes(text), &length, Bytes(body), body.size()), "cannot decrypt");
    Check(EVP_CIPHER_CTX_ctrl(cipher.get(), EVP_CTRL_GCM_SET_TAG, TagSize, tag.data()), "cannot decrypt");
    Check(EVP_DecryptFinal_ex(cipher.get(), Bytes(text) + length, &length), "it was changed, or its key was");
    return text;
}

std::string File() { return Folders::Persistent() + "/credentials"; }
std::string KeyFile() { return File() + ".key"; }

Json Read() { return Json::Parse(Decrypt(Files::ReadBytes(KeyFile()), Files::ReadBytes(File()))); }

// Returns the key that encrypts the stored file. It is made once for each installation.
std::string Key() {
    if (Files::Exists(KeyFile())) {
        if (std::string key = Files::ReadBytes(KeyFile()); key.size() == KeySize)
            return key;
    }
    std::string key = Random(KeySize);
    Files::MakePlace(KeyFile());
    Files::WritePrivate(KeyFile(), key);
    return key;
}

bool Write(const StoredValues::Changes& changes) {
    try {
        const Files::FolderLock lock(Folders::Persistent());
        Files::MakePlace(File());
        Files::WritePrivate(File(), Encrypt(Key(), changes.AddTo(Read).Write()));
        return true;
    } catch (const std::exception& error) {
        Log::Error(std::string("The credentials cannot be saved: ") + error.what());
        return false;
    }
}

Json ReadStored() {
    if (!Files::Exists(File()))
        return {};
    try {
        Json json = Read();
        for (const auto& [key, value] : json.Members())
            value.Text();
        return json;
    } catch (const std::exception& error) {
        Log::Error(std::string("The stored credentials cannot be read and start anew: ") + error.what());
        return {};
    }
}

// Initializes OpenSSL before the store is created, so that OpenSSL is cleaned up after the store's destructor, in which a last
// save may still encrypt.
StoredValues& Current() {
    [[maybe_unused]] static const int begun = OPENSSL_init_crypto(OPENSSL_INIT_ADD_ALL_CIPHERS, nullptr);
    static StoredValues texts(ReadStored(), Write, std::chrono::seconds(0));
    return texts;
}

}  // namespace

std::string Get(std::string_view key) {
    const Json& text = Current()[key];
    return std::string(text.IsText() ? text.Text() : "");
}

void Set(std::string_view key, std::string_view text) { Current().Set(key, text); }
void Delete(std::string_view key) { Current().Set(key, nullptr); }

void SaveIfDue() { Current().SaveIfDue(); }
void Save() { Current().Save(); }

}  // namespace CredentialStore
