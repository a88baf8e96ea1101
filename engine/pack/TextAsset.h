#pragma once

#include "engine/object/Asset.h"

#include <string>

template <class T> class Class;

// A file taken into a pack as it is: a script, a table, any bytes. Its name keeps the file's ending, except for ".bytes".
class TextAsset final : public Asset {
public:
    const std::string& Bytes() const { return m_Bytes; }
    // The bytes, decoded by their byte-order mark, else as UTF-8.
    std::string Text() const;

private:
    static const Class<TextAsset> s_Class;

    std::string m_Bytes;
};
