#pragma once

#include "engine/codec/MessageCodec.h"

#include <exception>
#include <optional>
#include <string>
#include <string_view>

// Encodes messages as bytes, and decodes them. When that fails, both functions log the error and return nothing.
class ProtoUtil {
public:
    template <class T> static std::optional<std::string> Serialize(const T& message) {
        try {
            return MessageCodec::Encode(message);
        } catch (const std::exception& error) {
            Tell("Protobuf serialize error ", error);
            return {};
        }
    }

    template <class T> static std::optional<T> Deserialize(std::string_view data) {
        try {
            std::optional<T> message(std::in_place);
            MessageCodec::Decode(*message, data);
            return message;
        } catch (const std::exception& error) {
            Tell("Protobuf deserialize error ", error);
            return {};
        }
    }

private:
    static void Tell(std::string_view what, const std::exception& error);
};
