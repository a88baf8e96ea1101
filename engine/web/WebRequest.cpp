#include "engine/web/WebRequest.h"

#include "engine/base/Files.h"
#include "engine/device/Folders.h"
#include "engine/object/Class.h"
#include "engine/web/HttpText.h"
#include "engine/web/Transfers.h"

#include <algorithm>
#include <charconv>

namespace {

// A caller that asks this often within one frame is waiting for the answer without letting frames pass.
constexpr int AsksOfASpinningCaller = 1000;

constexpr std::string_view FileScheme = "file://";

// The path when an address is one of a file: "/folder/file", "file:///folder/file", or the way the platform writes what
// lies inside the installed package. Empty for all others.
std::string FileOf(std::string_view address) {
    const std::string package = "jar:file://" + Folders::Data() + "!/assets/";
    if (address.starts_with(package))
        return Folders::Packaged() + "/" + std::string(address.substr(package.size()));
    if (address.starts_with(FileScheme))
        address.remove_prefix(FileScheme.size());
    else if (!address.starts_with("/"))
        return {};
    return "/" + std::string(address.substr(std::min(address.find_first_not_of('/'), address.size())));
}

// Whom an http or https address asks.
PeerClock::Peer PeerOf(std::string_view address) {
    const auto scheme = address.find("://");
    if (scheme == address.npos)
        return {};
    const int usualPort = address.substr(0, scheme) == "https" ? 443 : 80;
    address.remove_prefix(scheme + 3);
    address = address.substr(0, address.find_first_of("/?#"));
    if (const auto user = address.rfind('@'); user != address.npos)
        address.remove_prefix(user + 1);
    const auto colon = address.rfind(':');
    if (colon == address.npos || address.ends_with(']'))
        return {std::string(address), usualPort};
    int port = usualPort;
    std::from_chars(address.data() + colon + 1, address.data() + address.size(), port);
    return {std::string(address.substr(0, colon)), port};
}

std::shared_ptr<Transfer> Begin(Transfer::Method method, std::string_view address, std::string form = {}) {
    auto transfer = std::make_shared<Transfer>();
    transfer->What = method;
    transfer->Form = std::move(form);
    if (const std::string file = FileOf(address); file.empty()) {
        transfer->Address = HttpText::EncodeAddress(address);
        transfer->Peer = PeerOf(address);
    } else {
        transfer->IsFile = true;
        try {
            transfer->File = Folders::Readable(file);
        } catch (const FileError& error) {
            transfer->Reply.Error = error.what();
        }
    }
    Transfers::Instance().Begin(transfer);
    return transfer;
}

}  // namespace

WebRequest::WebRequest(std::shared_ptr<Transfer> transfer) : m_Transfer(std::move(transfer)) {}

std::shared_ptr<WebRequest> WebRequest::Get(std::string_view address) {
    return std::shared_ptr<WebRequest>(new WebRequest(Begin(Transfer::Method::Get, address)));
}

std::shared_ptr<WebRequest> WebRequest::Head(std::string_view address) {
    return std::shared_ptr<WebRequest>(new WebRequest(Begin(Transfer::Method::Head, address)));
}

std::shared_ptr<WebRequest> WebRequest::Post(std::string_view address, const Form& fields) {
    return std::shared_ptr<WebRequest>(
        new WebRequest(Begin(Transfer::Method::Post, address, HttpText::EncodeForm(fields))));
}

bool WebRequest::IsDone() const {
    if (!PeerClock::IsKept())
        return m_Transfer->HasEnded;
    if (!m_Transfer->IsEndSeen && ++m_Transfer->TimesAsked > AsksOfASpinningCaller)
        PeerClock::PassFrame();
    return m_Transfer->IsEndSeen;
}

float WebRequest::Progress() const {
    return PeerClock::IsKept() ? m_Transfer->ProgressSeen : m_Transfer->Progress.load();
}

const WebReply& WebRequest::Reply() const {
    static const WebReply none;
    return (PeerClock::IsKept() ? m_Transfer->IsEndSeen : m_Transfer->HasEnded.load()) ? m_Transfer->Reply : none;
}

int WebRequest::Status() const { return Reply().Status; }
const std::string& WebRequest::Error() const { return Reply().Error; }
std::shared_ptr<const std::string> WebRequest::Bytes() const { return Reply().Body; }

std::string WebRequest::Text() const {
    const WebReply& reply = Reply();
    return HttpText::Decode(*reply.Body, HttpText::CharsetOf(reply.ContentType));
}

void WebRequest::Abort() {
    if (IsDone())
        return;
    Transfers::Instance().Stop(m_Transfer);
    // The transfer thread may be writing into the old one at this moment.
    const float progress = Progress();
    m_Transfer = std::make_shared<Transfer>();
    m_Transfer->Reply.Error = "The request was aborted";
    m_Transfer->Progress = m_Transfer->ProgressSeen = progress;
    m_Transfer->HasEnded = m_Transfer->IsEndSeen = true;
}

const Class<WebRequest> WebRequest::s_Class("WebRequest", [](Builder<WebRequest>& c) {
    c.Base<Operation>();
    c.Property("Status", &WebRequest::Status);
    c.Property("Error", &WebRequest::Error);
    c.Property("Text", &WebRequest::Text);
    c.Function("Abort", &WebRequest::Abort);
});
