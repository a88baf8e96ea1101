/*
 * Every call works on its own, with no state kept between calls: the DES functions fetch the
 * settings and decode both Base64 values anew.
 */
#include "client/tools/ZipHelper.h"

#include "client/config/ClientConfig.h"
#include "client/framework/Client.h"
#include "engine/base/Utf16.h"
#include "engine/codec/Base64.h"
#include "engine/codec/Des.h"
#include "engine/codec/Digest.h"

#include <stdexcept>

// The handler covers the whole body, so any standard exception leaves as a runtime_error, its old
// message behind the prefix and its own type lost.
std::string ZipHelper::GetMD5HashFromFile(std::string_view bytes) try { return Digest::Of(bytes); } catch (const std::exception& error) {
    throw std::runtime_error(std::string("GetMD5HashFromFile() fail,error:") + error.what());
}

std::string ZipHelper::EncryptString(std::string_view text) {
    const ClientConfig& build = Client::Client_Config();
    return Base64::Encode(Des::Encrypt(text, Base64::Decode(build.TextKey), Base64::Decode(build.TextKeyStart)));
}

std::string ZipHelper::DecryptString(std::string_view text) {
    const ClientConfig& build = Client::Client_Config();
    return Utf16::ToUtf8(
        Utf16::FromUtf8(Des::Decrypt(Base64::Decode(text), Base64::Decode(build.TextKey), Base64::Decode(build.TextKeyStart))));
}
