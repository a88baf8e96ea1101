/*
 * Compares the cost of loading a whole pack with that of decompressing its data alone. The sample
 * pack is built once, on first use: generated source files go into a temporary folder, the packing
 * program turns them into one file, and that file's bytes are also kept in memory. One measurement
 * opens, loads and unloads the pack through the engine in each round. The other walks the
 * compressed streams in the kept bytes, so the ratio shows what the engine adds.
 */
#include "bench/Measure.h"

#include "engine/app/MainLoop.h"
#include "engine/base/Files.h"
#include "engine/object/ClassList.h"
#include "engine/object/Passes.h"
#include "engine/pack/Format.h"
#include "engine/pack/Pack.h"
#include "tests/Folders.h"

#include <cstdlib>
#include <filesystem>
#include <random>
#include <stdexcept>
#include <string>

#include <libdeflate.h>

namespace {

// Text with the repetitions of real scripts and tables.
std::string Prose(std::size_t length, std::mt19937& random) {
    constexpr const char* Words[] = {"local ",     "function ", "return ", "end\n", "self.",   "Position", "monster",     " = ",   "nil",
                                     "UpdateBeat", "(i)",       ", ",      "if ",   " then\n", "[\"id\"]", "Vector3.New", "skill", "::"};
    std::string text;
    // About three of four pieces are words, the rest numbers below 10,000. Pieces are added whole,
    // so the text can end a few characters above the length.
    while (text.size() < length)
        text += random() % 4 ? Words[random() % std::size(Words)] : std::to_string(random() % 10'000);
    return text;
}

// A pack with scripts, large tables and templates: some ten megabytes before compression. Packed by omni-pack.
struct SamplePack {
    // The process id keeps two runs at the same time out of each other's folder. File is built
    // from Folder, so Folder must stay declared first.
    std::string Folder = std::filesystem::temp_directory_path() / ("omni-bench-" + std::to_string(getpid()));
    std::string File = Folder + "/out/Android/all.vantor3d";
    std::string Bytes;

    SamplePack() {
        MainLoop::Start();
        // The fixed seed gives the same texts in each run, so results stay comparable.
        std::mt19937 random(1);
        Files::MakeFolder(Folder + "/content/all");
        ClassList::WriteFile(Folder + "/classes");
        // 500 scripts of 10,000 characters make five megabytes, and five tables of 1,000,000 make
        // the other five.
        for (int i = 0; i < 500; ++i)
            Files::Write(Folder + "/content/all/Script" + std::to_string(i) + ".txt", Prose(10'000, random));
        for (int i = 0; i < 5; ++i)
            Files::Write(Folder + "/content/all/Table" + std::to_string(i) + ".txt", Prose(1'000'000, random));
        for (int i = 0; i < 100; ++i)
            Files::Write(
                Folder + "/content/all/Template" + std::to_string(i) + ".lua",
                "return Object 'T" + std::to_string(i) + "' {Repeat(10, function(i) return Object('Part' .. i) {LocalPosition = i} end)}");
        const std::string program = Quoted(BuildFolder + "/omni-pack");
        if (std::system((program + " " + Folder + "/content " + Folder + "/out --classes " + Folder + "/classes 2> /dev/null").c_str()))
            throw std::runtime_error("omni-pack is missing: build it first");
        Bytes = Files::ReadBytes(File);
    }
    ~SamplePack() { Files::DeleteFolder(Folder); }
};

const SamplePack& Sample() {
    static const SamplePack sample;
    return sample;
}

const Ratio s_ReadAll(
    "Opening a pack and reading all its assets, to bare decompression", 1.25,
    [](benchmark::State& state) {
        // Builds the pack before the timed loop starts, so that packing isn't counted.
        Sample();
        for (auto _ : state) {
            Pack* pack = Pack::Open(Sample().File);
            benchmark::DoNotOptimize(pack->LoadAll());
            pack->Unload(true);
            Passes::RemoveDestroyed();
        }
    },
    [](benchmark::State& state) {
        const std::string& bytes = Sample().Bytes;
        // Must hold the largest unpacked stream, or the decompression fails and the program
        // aborts.
        std::string unpacked(2'000'000, '\0');
        PackFormat::Header header;
        std::memcpy(&header, bytes.data(), sizeof header);
        libdeflate_decompressor* const decompressor = libdeflate_alloc_decompressor();
        for (auto _ : state)
            for (std::size_t at = sizeof header + header.ContentsStored; at < bytes.size();) {
                std::size_t taken = 0, made = 0;
                if (libdeflate_zlib_decompress_ex(decompressor, bytes.data() + at, bytes.size() - at, unpacked.data(), unpacked.size(),
                                                  &taken, &made) != LIBDEFLATE_SUCCESS)
                    std::abort();
                // The streams lie end to end after the header and the contents. A stream at 1,000
                // that took 400 bytes puts the next one at 1,400.
                at += taken;
            }
        libdeflate_free_decompressor(decompressor);
    });

}  // namespace
