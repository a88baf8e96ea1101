#include "client/publisher/LauangeChange.h"

#include "engine/object/Class.h"
#include "engine/ui/Text.h"

struct LauangeChange::Caption {
    const char* Name;
    Labels LauangeChange::* List;
    const char *English, *Chinese;
};

// A label that stands in two lists gets the text of the later one.
const LauangeChange::Caption LauangeChange::Captions[] = {
    {"guide1", &LauangeChange::guide1, "<color=black>Click Register and agree </color><color=blue>Terms of User</color>",
     R"(<color=black>通过点击"注册"按钮，同意 </color><color=blue>我们的条款</color>)"},
    {"hint", &LauangeChange::hint, "Login Success!", "登录成功！"},
    {"enter", &LauangeChange::enter, "Continue", "进入游戏"},
    {"pay", &LauangeChange::pay, "Pay", "支   付"},
    {"signIn", &LauangeChange::signIn, "Sign In", "登   录"},
    {"signOut", &LauangeChange::signOut, "Switch", "切换账号"},
    {"signUp", &LauangeChange::signUp, "Sign Up", "注 册"},
    {"userName", &LauangeChange::userName, "USERNAME", "用户名/手机号/邮箱"},
    {"password", &LauangeChange::password, "PASSWORD", "密 码"},
    {"guest", &LauangeChange::guest, "Visitor", "游 客"},
    {"backSign", &LauangeChange::backSign, "Return", "返 回 登 录"},
    {"guestSign", &LauangeChange::guestSign, "Visitor Login", "继续游客登录"},
    {"guestName", &LauangeChange::guestName, "VISITOR USERNAME", "游客账号"},
    {"guestPassword", &LauangeChange::guestPassword, "VISITOR PASSWORD", "游客密码"},
    {"guestGuide", &LauangeChange::guestGuide, "Notice: Your account haven't bound with email. ",
     "游客账号不易保管，建议您注册正式账号或及时绑定账号"},
    {"microsoft", &LauangeChange::microsoft, "Microsoft", "微软支付"},
    {"other", &LauangeChange::other, "Other", "Brisk支付"},
    {"payGuidePrice", &LauangeChange::payGuidePrice, "Need to Pay:", "需要支付："},
    {"payGuide", &LauangeChange::payGuide, "Choose a payment method", "请选择一种支付方式"},
    {"forgetPassword", &LauangeChange::forgetPassword, "Forget password ?", "忘记密码"},
    {"enterYourEmail", &LauangeChange::enterYourEmail, "Enter Your Email", "输入您的邮箱"},
    {"identifyingCode", &LauangeChange::identifyingCode, "Identifying Code", "识别码"},
    {"getCode", &LauangeChange::getCode, "Get Code", "获取识别码"},
    {"bindAndSignIn", &LauangeChange::bindAndSignIn, "Bind&SignIn", "绑定&登陆"},
    {"enterText", &LauangeChange::enterText, "Clicking Login means your approval of", "点击登陆意味着您认可"},
    {"teamOfService", &LauangeChange::teamOfService, "Terms of Service", "服务条款"},
};

void LauangeChange::OnStarted() { _lauange == Lauange::English ? english() : chinese(); }

void LauangeChange::english() { Write(&Caption::English); }
void LauangeChange::chinese() { Write(&Caption::Chinese); }

void LauangeChange::Write(const char* Caption::* text) {
    for (const Caption& caption : Captions)
        for (const Ref<Text>& label : this->*caption.List)
            if (label)
                label->SetText(caption.*text);
}

const Class<LauangeChange> LauangeChange::s_Class("LauangeChange", [](Builder<LauangeChange>& c) {
    c.Base<Behaviour>();
    c.Field("_lauange", &LauangeChange::_lauange);
    for (const Caption& caption : Captions)
        c.Saved(caption.Name, caption.List);
    c.Function("english", &LauangeChange::english);
    c.Function("chinese", &LauangeChange::chinese);
});

static const Class<Lauange> s_LauangeClass("Lauange");
