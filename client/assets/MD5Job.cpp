/*
 * Computes digests of bytes or of files, singly or in bulk. GenerateFileMD5 reads a whole file
 * into its own string, while the cached variant goes through the shared buffer of CacheStream.
 * RunMD5Job therefore spreads the former over its threads.
 */
#include "client/assets/MD5Job.h"

#include "client/assets/CacheStream.h"
#include "engine/base/Files.h"
#include "engine/codec/Digest.h"
#include "engine/log/Log.h"
#include "engine/pack/PackFile.h"

#include <algorithm>
#include <atomic>
#include <thread>

std::string MD5Job::Md5Sum(std::string_view bytes) { return Digest::Of(bytes); }

std::string MD5Job::GenerateFileMD5(const std::string& path) { return Files::Exists(path) ? Md5Sum(Files::ReadBytes(path)) : ""; }

std::string MD5Job::GenerateFileMD5Cached(const std::string& path) {
    if (!Files::Exists(path))
        return "";
    if (Files::Size(path) == 0)
        return Md5Sum("");
    try {
        if (const std::string* const content = CacheStream::Read(PackFile::FileStream(path).get()))
            return Md5Sum(*content);
    } catch (const PackError& error) {
        throw FileError("Can't read \"" + path + "\": " + error.what(), path);
    }
    throw FileError("Can't read \"" + path + "\"", path);  // the log says why
}

std::vector<std::optional<std::string>> MD5Job::RunMD5Job(const std::vector<std::string>& paths) {
    constexpr std::size_t Batch = 4;  // files that a thread takes at a time
    std::vector<std::optional<std::string>> digests(paths.size());
    std::atomic<std::size_t> next = 0;
    const auto work = [&] {
        // Each thread claims a range by advancing the shared counter, so no two write the same
        // entry. For 10 paths, the ranges begin at 0, 4 and 8.
        for (std::size_t begin; (begin = next.fetch_add(Batch)) < paths.size();)
            for (std::size_t i = begin; i < std::min(begin + Batch, paths.size()); ++i)
                try {
                    digests[i] = GenerateFileMD5(paths[i]);
                } catch (const std::exception& error) {
                    // An exception that left a helper thread would end the program. The entry
                    // stays without a value instead.
                    Log::Exception(error.what());
                }
    };
    {
        // The helpers are joined at the end of this block, before the digests are returned.
        std::vector<std::jthread> helpers;
        const std::size_t batches = (paths.size() + Batch - 1) / Batch;
        // Starts at 1 because the calling thread works too: 10 paths make 3 batches, so at most 2
        // helpers. There are none if hardware_concurrency returns 0.
        for (std::size_t i = 1; i < std::min<std::size_t>(batches, std::thread::hardware_concurrency()); ++i)
            helpers.emplace_back(work);
        work();
    }
    return digests;
}
