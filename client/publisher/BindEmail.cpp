#include "client/publisher/BindEmail.h"

#include "client/framework/DebugLog.h"
#include "client/publisher/AccountService.h"
#include "client/publisher/SignInControl.h"
#include "client/publisher/store/BriskSDK.h"
#include "engine/codec/Hex.h"
#include "engine/controls/Button.h"
#include "engine/controls/InputField.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"
#include "engine/web/WebRequest.h"

using namespace AccountService;

namespace {

constexpr std::string_view BindPath = "/user/sendIdentiEmail/bindEmailSave";
constexpr std::string_view Done = R"({"stu":1})", Refused = R"({"stu":3})";

// The service expects this encoding for e-mail addresses, and only for them.
std::string EscapeEmail(std::string_view text) {
    std::string escaped;
    for (const char byte : text) {
        if (byte == ' ')
            escaped += '+';
        else if (byte < ' ' || byte > '~' || std::string_view("!\"#$%&'+,/:;<=>?@[\\]^`{|}").find(byte) != std::string_view::npos)
            escaped += "%" + Hex::Encode({&byte, 1});
        else
            escaped += byte;
    }
    return escaped;
}

}  // namespace

void BindEmail::OnStarted() {
    _Instance = this;
    BackBtn->OnClick.Add(this, &BindEmail::Back);
    ExitBtn->OnClick.Add(this, &BindEmail::Back);
    UserAgreementBtn->OnClick.Add(this, &BindEmail::Clause);
    GetCodeBtn->OnClick.Add(this, &BindEmail::GetCode);
    BindEmailBtn->OnClick.Add(this, &BindEmail::Bind);
    TextError->SetActive(false);
}

void BindEmail::OnFrame() {
    if (replyText == Done) {
        Back();  // EnterGame destroys the sign-in panel, but this panel may have another parent
        SignInControl::_Instance->EnterGame();
    } else if (replyText == Refused) {
        ShowWarning(*TextError, replyText);
    }
}

void BindEmail::GetCode() {
    TextError->SetActive(false);
    Ask("&flag=1");
}

void BindEmail::Bind() { Ask("&code=" + CodeInput->GetText()); }

// The signature is that of the SDK's start, and not of this request.
void BindEmail::Ask(std::string_view parameters) {
    std::string url = AddressOf(BindPath) + "?email=" + EscapeEmail(UserEmail->GetText()) + std::string(parameters) +
                      "&token=" + BriskSDK::Token + "&_=" + Ticks() + "&sign=" + BriskSDK::_Instance->sign;
    DebugLog::Log(BindPath);
    StartRoutine(BindEmailRoutine(std::move(url)));
}

Routine BindEmail::BindEmailRoutine(std::string url) {
    const auto request = Send(url);
    if (!request)
        co_return;
    co_await request;
    replyText = request->Text();
}

void BindEmail::Back() { Destroy(&GetSceneObject()); }
void BindEmail::Clause() { OpenModule(BriskSDK::Token, "clause"); }

const Class<BindEmail> BindEmail::s_Class("BindEmail", [](Builder<BindEmail>& c) {
    c.Base<Behaviour>();
    c.Needed("UserEmail", &BindEmail::UserEmail);
    c.Needed("CodeInput", &BindEmail::CodeInput);
    c.Needed("GetCodeBtn", &BindEmail::GetCodeBtn);
    c.Needed("BindEmailBtn", &BindEmail::BindEmailBtn);
    c.Needed("BackBtn", &BindEmail::BackBtn);
    c.Needed("ExitBtn", &BindEmail::ExitBtn);
    c.Needed("UserAgreementBtn", &BindEmail::UserAgreementBtn);
    c.Needed("TextError", &BindEmail::TextError);
    c.Variable("_Instance", &_Instance);
    c.Function("GetCode", &BindEmail::GetCode);
    c.Function("Bind", &BindEmail::Bind);
    c.Function("Back", &BindEmail::Back);
    c.Function("Clause", &BindEmail::Clause);
});
