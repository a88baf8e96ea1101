/*
 * Fetches the text of a packaged file through PackageFile and logs it. A failed request becomes an
 * exception, so LoadBundleConfig can't mistake a missing file for an empty one.
 */
#include "client/config/package/BundleConfigLoader.h"

#include "client/config/package/PackageFile.h"
#include "engine/log/Log.h"
#include "engine/web/WebRequest.h"

#include <stdexcept>

std::string BundleConfigLoader::ReadText(std::string_view fileName) {
    const PackageFile file(fileName);
    if (const std::string& error = file.Reply->Error(); !error.empty())
        throw std::runtime_error("加载包体配置失败，路径：" + file.Path + "，错误：" + error);
    std::string text = file.Reply->Text();
    Log::Info("加载包体配置成功，路径：" + file.Path + "，配置：\n" + text);
    return text;
}
