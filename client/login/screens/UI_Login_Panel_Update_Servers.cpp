/*
 * Builds the login screen's server list and handles the choice in it: one page holds the servers
 * where the player has been, and a further page holds each group of consecutive server numbers.
 * InitServerList copies the configured servers and then builds everything in an order where later
 * steps use the results of earlier ones. From then on, DisplayServerList fills the page given by
 * UILoginServerOption::serverOptionId, where 0 means the player's own servers, and
 * OnServerItemButtonClick takes the server in UIServerItem::serverItemId. The choice is kept in
 * m_SelectServerId. Scene objects carry server numbers as their names, and marks are set by
 * comparing the two, so an item that gets another server has to be renamed too.
 */
#include "client/login/screens/UI_Login_Panel_Update.h"

#include "client/assets/packs/UIABConfigClass.h"
#include "client/framework/Client.h"
#include "client/login/LoginRecord.h"
#include "client/assets/texts/LanguageService.h"
#include "client/ui/UITools.h"
#include "client/login/screens/UILoginServerOption.h"
#include "client/login/screens/UIServerItem.h"
#include "engine/base/Format.h"
#include "engine/base/Random.h"
#include "engine/controls/Button.h"
#include "engine/controls/Scrollbar.h"
#include "engine/controls/ScrollRect.h"
#include "engine/controls/Toggle.h"
#include "engine/device/Preferences.h"
#include "engine/log/Log.h"
#include "engine/log/ScriptError.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"
#include "engine/ui/GridLayoutGroup.h"
#include "engine/ui/Image.h"
#include "engine/ui/RectTransform.h"
#include "engine/ui/Text.h"

#include <cmath>
#include <cstdint>

namespace {

// The copy gets a neutral position and scale under its new parent, whatever the template had. The
// name matters to callers: toggles are found by group number and server items by server number.
SceneObject& CopyInto(const SceneObject& original, SceneObject& parent, std::string name) {
    SceneObject& copy = *SceneObject::Copy(&original, &parent.GetTransform());
    copy.SetName(std::move(name));
    copy.GetTransform().SetLocalPosition({});
    copy.GetTransform().SetLocalScale({1, 1, 1});
    return copy;
}

void SetText(const Ref<Text>& label, int interfaceText) {
    label->SetText(LanguageService::Instance()->GetFromFile(TextType::INTERFACE, interfaceText));
}

}  // namespace

// --- Built once ---

void UI_Login_Panel_Update::InitServerList() {
    // Only this list is emptied here. The items and toggles built below are appended to what
    // exists, so this has to run once per panel.
    m_ServerList.clear();
    for (const Server& server : ServerListConfig::Instance().GetServerList())
        if (server.state != static_cast<int>(ServerListConfig::ServerState::HIDE))
            m_ServerList.push_back(server);
    // Without servers there is no state to show, so the picture is hidden and nothing below is
    // built.
    Image_SelectServerState->GetSceneObject().SetActive(!m_ServerList.empty());
    if (m_ServerList.empty())
        return;
    // A group spans m_ServerOptionMax numbers, so this many items are enough for whichever group
    // is shown. ShowServerGroup refills and renames them instead of making new ones; until then
    // they stay hidden.
    for (int i = 0; i < m_ServerOptionMax; ++i) {
        SceneObject& item = CopyInto(Button_ServerItem->GetSceneObject(), *Grid_ServerContainer, "ServerItem" + ToText(i));
        item.SetActive(false);
        m_ServerItemList.emplace_back(&item);
    }
    // The order matters. SelectLastServer falls back on the recommended server, and it may set the
    // preference to 0, which BuildServerOptions reads to tell whether this is the first time.
    PickRecommendServer();
    SelectLastServer();
    BuildServerOptions();
    BuildRoleServerList();
}

// Picks a server at random, a new one if possible. Full and closed servers come last: they don't take new accounts.
void UI_Login_Panel_Update::PickRecommendServer() {
    using enum ServerListConfig::ServerState;
    std::vector<int> candidates;
    // The first state that has a server ends the search, so states are never mixed: with two NEW
    // and five HOT servers, the pick is among the two NEW ones.
    for (const auto state : {NEW, HOT, BURST, MAINTAIN}) {
        for (const Server& server : m_ServerList)
            if (server.state == static_cast<int>(state))
                candidates.push_back(server.id);
        if (!candidates.empty())
            break;
    }
    m_RecommendServerId = candidates[static_cast<std::size_t>(Random::Integer(0, static_cast<int>(candidates.size())))];
}

// Returns a pointer into m_ServerList, valid only until that list changes. Hidden servers were
// left out of it, so their numbers give null just as unknown ones do.
const UI_Login_Panel_Update::Server* UI_Login_Panel_Update::FindServer(int id) const {
    // An empty configuration gives null even if m_ServerList still holds copies from before.
    if (ServerListConfig::Instance().GetServerList().empty())
        return nullptr;
    const auto found = std::ranges::find(m_ServerList, id, &Server::id);
    return found == m_ServerList.end() ? nullptr : &*found;
}

// Shows the server that was entered last both as the chosen one and on the fixed button, and
// overwrites m_SelectServerId. A caller that wants to keep another choice has to put it back
// afterwards, as DisplayServerList does.
void UI_Login_Panel_Update::SelectLastServer() {
    const Server* server = FindServer(Preferences::GetInt(LastServerKey));
    if (!server) {
        // The remembered server is gone or hidden, or there was none. Storing 0 makes
        // BuildServerOptions treat the player as new and open the recommended server's group.
        Preferences::SetInt(LastServerKey, 0);
        server = FindServer(m_RecommendServerId);
    }
    if (!server)
        return;
    m_SelectServerId = server->id;
    Log::Info(Format("{0},{1}", server->id, m_RecommendServerId));
    Text_FixServerItemName->SetText(ServerLabel(*server));
    Text_SelectServerName->SetText(ServerLabel(*server));
    Button_FixServerItem->GetSceneObject().SetName(ToText(server->id));
    Image_ServerItemHighlight->GetSceneObject().SetActive(false);
    SetStateSprite(Image_FixServerItemState.Get(), m_StateSpriteBase + server->state);
    SetStateSprite(Image_SelectServerState.Get(), m_StateSpriteBase + server->state);
}

void UI_Login_Panel_Update::BuildServerOptions() {
    const bool isFirstTime = Preferences::GetInt(LastServerKey) == 0;
    // "0" is the number of the page with the player's own servers, so SwitchToLastOption can find
    // this toggle by name like those of the groups. It stays first in m_ServerOptionList.
    Toggle_MyServerOption->GetSceneObject().SetName("0");
    m_ServerOptionList.emplace_back(&Toggle_MyServerOption->GetSceneObject());
    // A group comes into being with its first server, so a range of numbers without visible
    // servers gets no toggle.
    for (const Server& server : m_ServerList)
        m_ServerGroupDic[GroupOf(server.id)].emplace_back(server.id, server.name.value_or(""), server.state);
    // Inserts each group in front of the one before, so that the latest servers stand first.
    for (const auto& [group, servers] : m_ServerGroupDic) {
        SceneObject& option = CopyInto(Toggle_ServerOption->GetSceneObject(), *ToggleGroup_ServerOptionParent, ToText(group));
        option.SetActive(true);
        // With 8 servers to a group, group 3 ends at 24 and its caption runs from 24 - 8 + 1 = 17
        // to 24. The product is 64 bits wide because the end of the last group can lie beyond the
        // largest int even when the server's own number fits.
        const std::int64_t last = std::int64_t(m_ServerOptionMax) * group;
        Attempt([&] {
            option.NeedChild("Text_ServerOptionName")
                .Need<Text>()
                .SetText(LanguageService::Instance()->GetFromFileWithParam(
                    TextType::INTERFACE, m_ServerOptionTextId, last - m_ServerOptionMax + 1, last));
        });
        m_ServerOptionList.insert(m_ServerOptionList.begin() + 1, &option);
        // Each new copy takes the third place among its siblings and pushes the earlier copies
        // back, which matches the insertion behind the first entry of the list. The first two
        // children keep their places.
        option.SetSiblingIndex(2);
        if (isFirstTime && group == GroupOf(m_RecommendServerId))
            option.Need<Toggle>().SetOn(true);
    }
    if (isFirstTime) {
        // A new player has no servers of their own to look at, so that toggle is hidden and a
        // group's page is filled at once.
        Toggle_MyServerOption->GetSceneObject().SetActive(false);
        ShowServerGroup();
    } else {
        SwitchToLastOption();
    }
    ResizeOptionList(static_cast<int>(m_ServerOptionList.size()));
}

// The group that was shown last time is shown again, so its toggle has to be on. The group may not exist any more.
void UI_Login_Panel_Update::SwitchToLastOption() {
    // serverOptionId is static, so it still holds the page from an earlier opening of the screen.
    const std::string name = ToText(UILoginServerOption::serverOptionId);
    for (const Ref<SceneObject>& option : m_ServerOptionList)
        if (option->Name() == name) {
            Toggle& toggle = option->Need<Toggle>();
            // The player's own toggle is switched first, off unless it is the one wanted, so that
            // it doesn't stay on beside a group's toggle.
            Toggle_MyServerOption->SetOn(&toggle == Toggle_MyServerOption.Get());
            return toggle.SetOn(true);
        }
    // No toggle has that number, so the next DisplayServerList shows the player's own servers.
    UILoginServerOption::serverOptionId = 0;
}

void UI_Login_Panel_Update::ResizeOptionList(int count) {
    constexpr float Step = 75, Gap = 15, ShortestToScroll = 451, ViewHeight = 480;
    // The last toggle has no gap below it. Six toggles need 75 * 6 - 15 = 435, which is under 451,
    // so the content keeps the height 480 and doesn't scroll; seven need 510 and do.
    const float height = Step * static_cast<float>(count) - Gap;
    const bool scrolls = height >= ShortestToScroll;
    Content_OptionScrollView->SetSizeDelta({0, scrolls ? height : ViewHeight});
    ScrollView_Option->SetEnabled(scrolls);
}

// Lists the servers that somebody has entered on this device.
void UI_Login_Panel_Update::BuildRoleServerList() {
    const auto& records = *LoginRecord::GetAll();
    // The servers are the outer loop, so the items follow the order of m_ServerList and not that
    // of the records. Records of servers that are no longer listed are passed over.
    for (const Server& server : m_ServerList)
        for (const auto& record : records)
            if (record.zone == server.id)
                FillServerItem(CopyInto(Button_ServerItem->GetSceneObject(), *Grid_RoleServerContainer, ToText(server.id)),
                               {server.id, server.name.value_or(""), server.state});
    // Makes the grid as high as its servers need, so that a ScrollRect can scroll it.
    if (auto* const grid = Grid_RoleServerContainer->GetComponent<GridLayoutGroup>())
        RectTransform::OfOrMake(*Grid_RoleServerContainer).SetSize(RectAxis::Vertical, grid->PreferredSize(RectAxis::Vertical));
}

// --- A page ---

void UI_Login_Panel_Update::DisplayServerList() {
    if (UILoginServerOption::serverOptionId != 0) {
        ShowServerGroup();
    } else {
        // SelectLastServer below resets the choice, so one made among the player's own servers is
        // remembered here and restored after it. A choice made on a group's page gives way to the
        // last server. The pointer stays good because m_ServerList isn't changed in between.
        const Server* const own = m_IsOwnChosen ? FindServer(m_SelectServerId) : nullptr;
        SelectLastServer();
        if (own)
            Choose(*own);
        SetText(Text_TitleRecommedServerName, m_TitleLastServerTextId);
        SetText(Text_TitleRoleServerName, m_TitleRoleServerTextId);
        for (const Ref<SceneObject>& item : m_ServerItemList)
            item->SetActive(false);
        ShowRoleServerGrid(true);
    }
    MarkChosenServer();
}

void UI_Login_Panel_Update::ShowRoleServerGrid(bool shown) { Grid_RoleServerContainer->SetActive(shown); }

void UI_Login_Panel_Update::ShowServerGroup() {
    ShowRoleServerGrid(false);
    SetText(Text_TitleRecommedServerName, m_TitleRecommendTextId);
    SetText(Text_TitleRoleServerName, m_TitleGroupServerTextId);
    // The fixed button shows the last server on the other page, so here it needs the name,
    // picture, highlight and number of the recommended one.
    if (const Server* const server = FindServer(m_RecommendServerId)) {
        Text_FixServerItemName->SetText(ServerLabel(*server));
        SetStateSprite(Image_FixServerItemState.Get(), m_StateSpriteBase + server->state);
        Image_ServerItemHighlight->GetSceneObject().SetActive(true);
        Button_FixServerItem->GetSceneObject().SetName(ToText(server->id));
    }
    // A group that doesn't exist counts as empty: all items are hidden, and the iterator isn't
    // used.
    const auto group = m_ServerGroupDic.find(UILoginServerOption::serverOptionId);
    const std::size_t count = group == m_ServerGroupDic.end() ? 0 : group->second.size();
    for (std::size_t i = 0; i < m_ServerItemList.size(); ++i) {
        SceneObject& item = *m_ServerItemList[i];
        item.SetActive(i < count);
        if (i < count) {
            item.SetName(ToText(group->second[i].serverId()));
            FillServerItem(item, group->second[i]);
        }
    }
}

// Expects the item to be named after its server already; this only sets what is visible. Text and
// picture are set in separate Attempt calls, so that trouble with one doesn't hold up the other.
void UI_Login_Panel_Update::FillServerItem(SceneObject& item, const ServerEntry& entry) {
    Attempt([&] { item.NeedChild("Text_ServerItemName").Need<Text>().SetText(ServerLabel(entry.serverId(), entry.serverName())); });
    UITools::GetObjByFindChild(&item.GetTransform(), "Image_Higlight", false);
    Attempt([&] { SetStateSprite(&item.NeedChild("Image_ServerItemState").Need<Image>(), m_StateSpriteBase + entry.serverState()); });
}

// --- A choice ---

void UI_Login_Panel_Update::OnServerItemButtonClick() {
    const Server* const server = FindServer(UIServerItem::serverItemId);
    if (!server)
        return;
    Choose(*server);
    // Also true for the fixed button on the player's own page. DisplayServerList relies on this to
    // keep the choice when it fills that page again.
    m_IsOwnChosen = UILoginServerOption::serverOptionId == 0;
    MarkChosenServer();
}

// Changes only the screen and m_SelectServerId. The preference LastServerKey stays as it is, so
// browsing the list doesn't alter which server counts as the last one.
void UI_Login_Panel_Update::Choose(const Server& server) {
    Text_SelectServerName->SetText(ServerLabel(server));
    SetStateSprite(Image_SelectServerState.Get(), m_StateSpriteBase + server.state);
    Text_SelectServerName->GetSceneObject().SetName(ToText(server.id));
    m_SelectServerId = server.id;
}

// The list stays open after a choice, so the chosen server has to be marked.
void UI_Login_Panel_Update::MarkChosenServer() {
    const std::string chosen = ToText(m_SelectServerId);
    // Sets the mark on or off for each item, which also clears the previous choice. One server can
    // stand on the fixed button and in a grid at once, and then both are marked.
    const auto mark = [&](SceneObject& item) { UITools::GetObjByFindChild(&item.GetTransform(), "Chosen", item.Name() == chosen); };
    mark(Button_FixServerItem->GetSceneObject());
    for (const Ref<SceneObject>& grid : {Grid_ServerContainer, Grid_RoleServerContainer})
        for (int i = 0; i < grid->ChildCount(); ++i)
            mark(*grid->Child(i));
}

// --- How servers are called and shown ---

int UI_Login_Panel_Update::GroupOf(int serverId) const {
    // Rounds up, so with 8 to a group the servers 1 to 8 are in group 1 and 9 is in group 2.
    // Without the cast, 9 / 8 would already be cut to 1 before rounding. Number 0 would give group
    // 0, which stands for the player's own page.
    return static_cast<int>(std::ceil(static_cast<double>(serverId) / m_ServerOptionMax));
}

std::string UI_Login_Panel_Update::ServerLabel(int id, std::string_view name) const {
    return LanguageService::Instance()->GetFromFileWithParam(TextType::INTERFACE, m_ServerNameTextId, id, name);
}

void UI_Login_Panel_Update::SetStateSprite(Image* image, int sprite) {
    // The mode selects only the type under which the picture is looked up; the number is the same
    // in both, so both need a picture for each state.
    UITools::SetImageSprite(image, static_cast<int>(Client::IsIOSSPMode ? UIConfigTypeEnum::Review : UIConfigTypeEnum::UIOther), sprite);
}

void UI_Login_Panel_Update::DescribeServerList(Builder<UI_Login_Panel_Update>& c) {
    using Panel = UI_Login_Panel_Update;
    c.Saved("m_TitleLastServerTextId", &Panel::m_TitleLastServerTextId);
    c.Saved("m_TitleRoleServerTextId", &Panel::m_TitleRoleServerTextId);
    c.Saved("m_ServerNameTextId", &Panel::m_ServerNameTextId);
    c.Saved("m_ServerOptionTextId", &Panel::m_ServerOptionTextId);
    c.Saved("m_TitleRecommendTextId", &Panel::m_TitleRecommendTextId);
    c.Saved("m_TitleGroupServerTextId", &Panel::m_TitleGroupServerTextId);
    c.Saved("m_StateSpriteBase", &Panel::m_StateSpriteBase);
    c.Saved("m_ServerOptionMax", &Panel::m_ServerOptionMax);

    // The code above uses these without testing them for null, so they are registered as Needed
    // rather than Saved.
    c.Needed("Text_SelectServerName", &Panel::Text_SelectServerName);
    c.Needed("Image_SelectServerState", &Panel::Image_SelectServerState);
    c.Needed("Toggle_ServerOption", &Panel::Toggle_ServerOption);
    c.Needed("ToggleGroup_ServerOptionParent", &Panel::ToggleGroup_ServerOptionParent);
    c.Needed("Content_OptionScrollView", &Panel::Content_OptionScrollView);
    c.Needed("ScrollView_Option", &Panel::ScrollView_Option);
    c.Needed("Toggle_MyServerOption", &Panel::Toggle_MyServerOption);
    c.Needed("Grid_ServerContainer", &Panel::Grid_ServerContainer);
    c.Needed("Grid_RoleServerContainer", &Panel::Grid_RoleServerContainer);
    c.Needed("Button_FixServerItem", &Panel::Button_FixServerItem);
    c.Needed("Text_FixServerItemName", &Panel::Text_FixServerItemName);
    c.Needed("Image_FixServerItemState", &Panel::Image_FixServerItemState);
    c.Needed("Image_ServerItemHighlight", &Panel::Image_ServerItemHighlight);
    c.Needed("Button_ServerItem", &Panel::Button_ServerItem);
    c.Needed("Text_TitleRecommedServerName", &Panel::Text_TitleRecommedServerName);
    c.Needed("Text_TitleRoleServerName", &Panel::Text_TitleRoleServerName);
}
