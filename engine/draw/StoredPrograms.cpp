#include "engine/draw/StoredPrograms.h"

#include "engine/base/Files.h"
#include "engine/codec/Digest.h"
#include "engine/device/Folders.h"

#include <GLES3/gl3.h>

#include <cstring>
#include <string>

namespace {

// A file consists of a stamp, the driver's number for the binary format, and the program in that format.
constexpr std::size_t StampSize = 32;

std::string FileOf(std::string_view name, std::string_view defines) {
    return Folders::Programs() + "/" + std::string(name) + "-" + Digest::Of(defines);
}

// Returns a digest of the driver's version, the source text and the rest of the file. A file with another stamp is damaged,
// or was made by another driver or from another text.
std::string StampOf(std::string_view text, std::string_view rest) {
    std::string all;
    for (const GLenum part : {GL_VENDOR, GL_RENDERER, GL_VERSION})
        if (const GLubyte* const words = glGetString(part))
            all.append(reinterpret_cast<const char*>(words)) += '\n';
    return Digest::Of(all + Digest::Of(text) + Digest::Of(rest));
}

}  // namespace

bool StoredPrograms::Take(std::uint32_t program, std::string_view name, std::string_view defines, std::string_view text) try {
    const std::string file = FileOf(name, defines);
    if (!Files::Exists(file))
        return false;
    const std::string bytes = Files::ReadBytes(file);
    GLenum kind = 0;
    if (bytes.size() <= StampSize + sizeof kind)
        return false;
    const std::string_view rest = std::string_view(bytes).substr(StampSize);
    if (!bytes.starts_with(StampOf(text, rest)))
        return false;
    std::memcpy(&kind, rest.data(), sizeof kind);
    glProgramBinary(program, kind, rest.data() + sizeof kind, static_cast<GLsizei>(rest.size() - sizeof kind));
    glGetError();  // clears the error of a driver that refuses its own program: later checks mustn't find it
    GLint good = 0;
    glGetProgramiv(program, GL_LINK_STATUS, &good);
    return good;
} catch (const FileError&) {
    return false;
}

void StoredPrograms::Keep(std::uint32_t program, std::string_view name, std::string_view defines, std::string_view text) try {
    GLint size = 0;
    glGetProgramiv(program, GL_PROGRAM_BINARY_LENGTH, &size);
    if (size <= 0)
        return;  // the driver can't save programs
    GLenum kind = 0;
    std::string rest(sizeof kind + static_cast<std::size_t>(size), '\0');
    GLsizei written = 0;
    glGetProgramBinary(program, size, &written, &kind, rest.data() + sizeof kind);
    if (written <= 0)
        return;
    std::memcpy(rest.data(), &kind, sizeof kind);
    rest.resize(sizeof kind + static_cast<std::size_t>(written));
    const std::string file = FileOf(name, defines);
    Files::MakePlace(file);
    Files::Write(file, StampOf(text, rest) + rest);
} catch (const FileError&) {
    // The program is compiled anew at the next start.
}
