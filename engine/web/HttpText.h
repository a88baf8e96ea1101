#pragma once

#include <string>
#include <string_view>
#include <utility>
#include <vector>

// Conversions between texts and what HTTP sends.
namespace HttpText {

// Bytes that can't stand in a request line are escaped, such as a blank as "%20"; everything else stays as the caller put it, also
// "&", "=", "+" and "/" inside values. The name of the host is left alone.
std::string EncodeAddress(std::string_view address);

// Replaces "%20" and the like by the bytes that they stand for.
std::string DecodeAddress(std::string_view address);

// Letters, digits and the characters in `kept` stay as they are. Every other byte becomes "%2E" and the like.
std::string Escape(std::string_view text, std::string_view kept);

// "name=value&name=value", URL-encoded.
std::string EncodeForm(const std::vector<std::pair<std::string, std::string>>& fields);

// For the status of an error: "404 Not Found", or only the number when it has no standard phrase.
std::string StatusText(int status);

// The charset that a content type names, empty when it names none.
std::string CharsetOf(std::string_view contentType);

// UTF-8 of a text in the given charset; one that is unknown or empty counts as UTF-8.
std::string Decode(std::string_view bytes, const std::string& charset);

}  // namespace HttpText
