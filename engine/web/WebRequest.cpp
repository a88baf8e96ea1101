#include "engine/web/WebRequest.h"

#include "engine/base/Errors.h"
#include "engine/base/Files.h"
#include "engine/base/Text.h"
#include "engine/device/Device.h"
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
constexpr std::pair<std::string_view, int> UsualPorts[] = {{"http", 80}, {"https", 443}, {"ftp", 21}, {"ftps", 990}};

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

// The host and port that an address names.
PeerClock::Peer PeerOf(std::string_view address) {
    const auto scheme = address.find("://");
    if (scheme == address.npos)
        return {};
    const auto usual = std::ranges::find(UsualPorts, ToLower(address.substr(0, scheme)), &std::pair<std::string_view, int>::first);
    const int usualPort = usual == std::end(UsualPorts) ? 80 : usual->second;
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

// Connects to another server if there is a detour. The request still names the original address: the account service's requests
// are signed, and the signature covers the address.
void TakeDetour(Transfer& transfer) {
    const auto detour = WebRequest::Detours.find(transfer.Peer.Host + ":" + ToText(transfer.Peer.Port));
    if (detour == WebRequest::Detours.end())
        return;
    transfer.Detour = detour->first + ":" + detour->second;
    transfer.Peer = PeerOf("http://" + detour->second);
}

std::shared_ptr<Transfer> Begin(std::shared_ptr<Transfer> transfer, std::string_view named) {
    if (const std::string file = FileOf(named); file.empty()) {
        transfer->Address = HttpText::EncodeAddress(named);
        transfer->Peer = PeerOf(named);
        TakeDetour(*transfer);
        transfer->TrustedCertificate = Device::Profile().TrustedCertificate;
    } else {
        transfer->How = Transfer::Kind::File;
        try {
            transfer->File = Folders::Readable(file);
        } catch (const FileError& error) {
            transfer->Reply.Error = error.what();
        }
    }
    Transfers::Instance().Begin(transfer);
    return transfer;
}

std::shared_ptr<Transfer> Begin(Transfer::Method method, std::string_view address, std::string form = {}) {
    auto transfer = std::make_shared<Transfer>();
    transfer->What = method;
    transfer->Form = std::move(form);
    return Begin(std::move(transfer), address);
}

std::string SchemeOf(std::string_view address) { return ToLower(address.substr(0, std::min(address.find("://"), address.size()))); }

// In a name or password with a line end, the server would take the rest for another command.
void RequireOneLine(std::string_view text, const char* what) {
    if (std::any_of(text.begin(), text.end(), [](unsigned char c) { return c < ' ' || c == 127; }))
        throw FormatError(std::string(what) + " can't have control characters.");
}

std::shared_ptr<Transfer> BeginFtp(std::shared_ptr<Transfer> transfer, std::string_view address) {
    // Errors don't quote the address: it may have a password in it.
    const std::size_t path = std::min(address.find('/', address.find("://") + 3), address.size());
    transfer->File = HttpText::DecodeAddress(address.substr(std::min(path + 1, address.size())));
    transfer->Peer = PeerOf(address);
    if (transfer->Peer.Host.empty() || transfer->File.empty() || transfer->File.ends_with('/'))
        throw FormatError("This address names no file on an FTP server.");
    RequireOneLine(transfer->File, "The name of a file on an FTP server");
    RequireOneLine(transfer->Login.Name, "An account");
    RequireOneLine(transfer->Login.Password, "A password");
    transfer->How = Transfer::Kind::Ftp;
    transfer->Address = "http://" + transfer->Peer.Host + ":" + std::to_string(transfer->Peer.Port);
    transfer->TrustedCertificate = Device::Profile().TrustedCertificate;
    Transfers::Instance().Begin(transfer);
    return transfer;
}

std::shared_ptr<Transfer> BeginUpload(std::string_view address, std::shared_ptr<const std::string> bytes, const WebLogin& login,
                                      Transfer::Tls cover) {
    if (SchemeOf(address) != "ftp")
        throw FormatError("Only an address that begins with \"ftp://\" can be stored to.");
    auto transfer = std::make_shared<Transfer>();
    transfer->What = Transfer::Method::Put;
    transfer->Payload = std::move(bytes);
    transfer->Login = login;
    transfer->Cover = cover;
    return BeginFtp(std::move(transfer), address);
}

}  // namespace

WebRequest::WebRequest(std::shared_ptr<Transfer> transfer) : m_Transfer(std::move(transfer)) {}

std::shared_ptr<WebRequest> WebRequest::Get(std::string_view address) {
    return std::shared_ptr<WebRequest>(new WebRequest(Begin(Transfer::Method::Get, address)));
}

std::shared_ptr<WebRequest> WebRequest::GetInTurn(std::string_view address) {
    auto transfer = std::make_shared<Transfer>();
    transfer->TakesTurns = true;
    return std::shared_ptr<WebRequest>(new WebRequest(Begin(std::move(transfer), address)));
}

std::shared_ptr<WebRequest> WebRequest::Head(std::string_view address) {
    return std::shared_ptr<WebRequest>(new WebRequest(Begin(Transfer::Method::Head, address)));
}

std::shared_ptr<WebRequest> WebRequest::Post(std::string_view address, const Form& fields) {
    return std::shared_ptr<WebRequest>(new WebRequest(Begin(Transfer::Method::Post, address, HttpText::EncodeForm(fields))));
}

std::shared_ptr<WebRequest> WebRequest::Get(std::string_view address, const WebLogin& login) {
    auto transfer = std::make_shared<Transfer>();
    transfer->Login = login;
    const std::string scheme = SchemeOf(address);
    if (scheme == "http" || scheme == "https")
        return std::shared_ptr<WebRequest>(new WebRequest(Begin(std::move(transfer), address)));
    if (scheme != "ftp" && scheme != "ftps")
        throw FormatError("Only http, https, ftp and ftps can be asked with an account.");
    transfer->Cover = scheme == "ftps" ? Transfer::Tls::FromTheStart : Transfer::Tls::Never;
    return std::shared_ptr<WebRequest>(new WebRequest(BeginFtp(std::move(transfer), address)));
}

std::shared_ptr<WebRequest> WebRequest::Store(std::string_view address, std::shared_ptr<const std::string> bytes, const WebLogin& login) {
    return std::shared_ptr<WebRequest>(new WebRequest(BeginUpload(address, std::move(bytes), login, Transfer::Tls::BeforeLogin)));
}

std::shared_ptr<WebRequest> WebRequest::StoreInTheClear(std::string_view address, std::shared_ptr<const std::string> bytes,
                                                        const WebLogin& login) {
    return std::shared_ptr<WebRequest>(new WebRequest(BeginUpload(address, std::move(bytes), login, Transfer::Tls::Never)));
}

bool WebRequest::IsDone() const {
    if (!PeerClock::IsKept())
        return m_Transfer->HasEnded;
    if (!m_Transfer->IsEndSeen && ++m_Transfer->TimesAsked > AsksOfASpinningCaller)
        PeerClock::PassMoment();
    return m_Transfer->IsEndSeen;
}

bool WebRequest::HasBegun() const { return PeerClock::IsKept() ? m_Transfer->IsBeginSeen : m_Transfer->HasBegun.load(); }

float WebRequest::Progress() const { return PeerClock::IsKept() ? m_Transfer->ProgressSeen : m_Transfer->Progress.load(); }

bool WebRequest::IsEndKnown() const { return PeerClock::IsKept() ? m_Transfer->IsEndSeen : m_Transfer->HasEnded.load(); }

const WebReply& WebRequest::Reply() const {
    static const WebReply none;
    return IsEndKnown() ? m_Transfer->Reply : none;
}

int WebRequest::Status() const { return Reply().Status; }
const std::string& WebRequest::Error() const { return Reply().Error; }
std::shared_ptr<const std::string> WebRequest::Bytes() const { return Reply().Body; }

std::string WebRequest::Text() const {
    const WebReply& reply = Reply();
    return HttpText::Decode(*reply.Body, HttpText::CharsetOf(reply.ContentType));
}

bool WebRequest::Wait(double seconds) {
    while (!IsEndKnown()) {
        if (seconds <= 0)
            return false;
        seconds -= PeerClock::PassMoment();
    }
    return true;
}

void WebRequest::Abort() {
    if (IsDone())
        return;
    Transfers::Instance().Stop(m_Transfer);
    // Takes a new Transfer for the result, as the transfer thread may still be writing into the old one.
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
