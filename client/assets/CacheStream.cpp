#include "client/assets/CacheStream.h"

#include "engine/base/Format.h"
#include "engine/log/Log.h"
#include "engine/pack/ReadStream.h"

#include <exception>
#include <memory>

namespace {

std::unique_ptr<std::string> s_Shared;

}  // namespace

bool CacheStream::s_IsBusy = false;

std::string& CacheStream::Stream() {
    if (!s_Shared) {
        s_Shared = std::make_unique<std::string>();
        s_Shared->reserve(BufferBytes);
    }
    if (s_IsBusy)
        Log::Error("Stream is busy!!");
    return *s_Shared;
}

const std::string* CacheStream::Read(ReadStream* source) {
    if (!source)
        return nullptr;
    std::string& stream = Stream();
    struct Busy {
        Busy() { s_IsBusy = true; }
        ~Busy() { s_IsBusy = false; }
    } busy;
    try {
        const auto length = static_cast<std::size_t>(source->Length());
        stream.resize(length);
        std::size_t read = 0;
        for (std::size_t got = 1; got && read < length; read += got)
            got = source->Read(stream.data() + read, length - read);
        stream.resize(read);
        if (read == 0)
            return nullptr;
        if (read != length)
            Log::Error(Format("读取到的长度{0},数据流总长度{1},二者不一致!!", read, length));
        return &stream;
    } catch (const std::exception& error) {
        Log::Exception(error.what());
        return nullptr;
    }
}

void CacheStream::Clear() { s_Shared = nullptr; }
