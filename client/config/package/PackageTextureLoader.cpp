/*
 * Reads a packaged file and decodes its bytes into a new texture, which then belongs to the
 * caller.
 */
#include "client/config/package/PackageTextureLoader.h"

#include "client/config/package/PackageFile.h"
#include "engine/base/Errors.h"
#include "engine/draw/Texture2D.h"
#include "engine/log/Log.h"
#include "engine/web/WebRequest.h"

#include <memory>
#include <stdexcept>

Texture2D* PackageTextureLoader::LoadBundleTexture(std::string_view path) {
    const PackageFile file(path);
    if (const std::string& error = file.Reply->Error(); !error.empty())
        throw std::runtime_error("加载包体图片失败，路径：" + file.Path + "，错误：" + error);
    // The unique_ptr destroys the texture when LoadImage fails and the throw leaves the function;
    // release() gives up ownership only on success.
    auto texture = std::make_unique<Texture2D>();
    if (!texture->LoadImage(*file.Reply->Bytes()))
        throw FormatError(file.Path + " is no picture.");
    Log::Info("加载包体图片成功，路径：" + file.Path);
    return texture.release();
}
