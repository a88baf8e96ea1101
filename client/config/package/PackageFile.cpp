/*
 * Starts a web request for a packaged file and holds up the calling thread until it is done. Path
 * must stay declared before Reply, whose initializer reads it.
 */
#include "client/config/package/PackageFile.h"

#include "engine/device/Folders.h"
#include "engine/web/WebRequest.h"

#include <thread>

PackageFile::PackageFile(std::string_view name) : Path(Folders::Packaged() + "/" + std::string(name)), Reply(WebRequest::Get(Path)) {
    while (!Reply->IsDone())
        std::this_thread::yield();
}
