#pragma once

#include "engine/pack/ReadStream.h"

#include <memory>
#include <string>

// Reads a pack whose bytes are all masked with the low byte of one key, as some application packages store them.
class XORFileStream final : public ReadStream {
public:
    XORFileStream(const std::string& path, int key);  // throws when the file can't be opened

    std::int64_t Length() override { return m_File->Length(); }
    std::int64_t Position() const { return m_Position; }
    void Seek(std::int64_t position) override;
    std::size_t Read(void* buffer, std::size_t count) override;

private:
    std::shared_ptr<ReadStream> m_File;
    std::int64_t m_Position = 0;
    int m_Key;
};
