/*
 * Unmasks a pack while it is read: Read fetches bytes from the inner stream, unmasks in place only
 * those that arrived, and advances m_Position by their number.
 */
#include "client/assets/XORFileStream.h"

#include "engine/codec/Mask.h"
#include "engine/pack/PackFile.h"

XORFileStream::XORFileStream(const std::string& path, int key) : m_File(PackFile::FileStream(path)), m_Key(key) {}

void XORFileStream::Seek(std::int64_t position) {
    m_File->Seek(position);
    m_Position = position;
}

std::size_t XORFileStream::Read(void* buffer, std::size_t count) {
    const std::size_t read = m_File->Read(buffer, count);
    Mask(buffer, read, m_Key);
    m_Position += static_cast<std::int64_t>(read);
    return read;
}
