/*
 * Turns the command line into one Packing run and reports how it went. Arguments are sorted into
 * options and two folders, and both output folders are checked against the content folder before
 * Packing is constructed. After Run, problems, warnings and notes go to stderr, followed by the
 * counts of packs. The exit status is 0 after a good run, 1 after a bad one or an exception, and 2
 * for wrong usage.
 */
#include "tools/omni-pack/Packing.h"

#include "engine/base/Files.h"

#include <cstdio>
#include <filesystem>
#include <stdexcept>
#include <string>
#include <vector>

namespace {

constexpr char Usage[] = R"(omni-pack CONTENT OUT [--server DIR] [--classes FILE] [--encrypt-key FILE]

Packs a content folder into what omni runs from. Does again only what has changed.

  --server DIR        writes there what a file server gives out: all packs, plain. Without it, OUT has all packs and can be
                      served itself, unless ClientConfig masks them. With it, OUT has as much as IncludeAssetBundle says
  --classes FILE      the client's classes, as `omni --classes FILE` writes them (default: "classes" beside omni-pack)
  --encrypt-key FILE  the number with which scripts hide what they store (default: "encrypt_key.txt" beside omni-pack);
                      made when it is missing. Keep it: players' stored data can't be read with another one
)";

// Throws when a folder for packs lies in the content: the next run would take the packs for content.
void CheckIsOutside(const std::string& folder, const std::string& content) {
    using namespace std::filesystem;
    // An empty name means that --server wasn't given, so there is nothing to compare.
    if (folder.empty())
        return;
    // Both paths are resolved first, so that links and ".." can't hide where a folder lies; it
    // needn't exist yet. With the content in /a/c, /a/c/out gives "out" and is refused, as is /a/c
    // itself, which gives ".". /a/out gives "../out" and passes.
    const path way = weakly_canonical(absolute(folder)).lexically_relative(weakly_canonical(absolute(content)));
    if (*way.begin() != "..")
        throw std::runtime_error("packs can't be written to " + folder + ", which belongs to the content");
}

}  // namespace

int main(int count, char** values) {
    std::vector<std::string> folders;
    // This link leads to the running program, so the default files are found beside it from
    // whatever folder it is started.
    const std::filesystem::path here = std::filesystem::canonical("/proc/self/exe").parent_path();
    std::string server, classes = here / "classes", key = here / "encrypt_key.txt";
    for (int i = 1; i < count; ++i) {
        const std::string value = values[i];
        if (value == "--help") {
            std::fputs(Usage, stdout);
            return 0;
        }
        // An option without a value after it falls through to the folders. The check below then
        // refuses it, by its "--" or because there are too many folders.
        if (value == "--classes" && i + 1 < count)
            classes = values[++i];
        else if (value == "--server" && i + 1 < count)
            server = values[++i];
        else if (value == "--encrypt-key" && i + 1 < count)
            key = values[++i];
        else
            folders.push_back(value);
    }
    if (folders.size() != 2 || folders[0].starts_with("--") || folders[1].starts_with("--")) {
        std::fputs(Usage, stderr);
        return 2;
    }

    try {
        for (const std::string& written : {folders[1], server})
            CheckIsOutside(written, folders[0]);
        Packing packing(folders[0], folders[1], server, classes, key);
        const bool isGood = packing.Run();
        for (const std::string& problem : packing.Problems)
            std::fprintf(stderr, "%s\n", Files::Join(folders[0], problem).c_str());
        for (const std::string& warning : packing.Warnings)
            std::fprintf(stderr, "%s\n", Files::Join(folders[0], warning).c_str());
        for (const std::string& note : packing.Notes)
            std::fprintf(stderr, "%s: %s\n", folders[0].c_str(), note.c_str());
        std::fprintf(stderr, "%d of %d packs written", packing.PacksWritten.load(), packing.PackCount);
        // The second count appears only when it differs: with 5 written and 3 changed, ", 3 of
        // them changed" follows.
        if (packing.PacksChanged != packing.PacksWritten)
            std::fprintf(stderr, ", %d of them changed", packing.PacksChanged.load());
        std::fputc('\n', stderr);
        return isGood ? 0 : 1;
    } catch (const std::exception& error) {
        std::fprintf(stderr, "omni-pack: %s\n", error.what());
        return 1;
    }
}
