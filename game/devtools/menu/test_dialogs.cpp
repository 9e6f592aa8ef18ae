/*
 * Implements small test dialogs: one for comets, one for guild battles, one that lists servers,
 * and a component that links a games account. The comet dialog asks its dropdown for the selected
 * kind and either prints the drops from the server's definition or asks for won battles' comets.
 * The server list builds an item for each server, and a tapped item reports back to its dialog,
 * which moves the highlight. Signing in runs through a callback that splits the identity and sends
 * it to the backend.
 */
#include "game/devtools/menu/test_dialogs.h"

#include <algorithm>
#include <sstream>
#include <utility>

#include "engine/objects/scene_object.h"
#include "game/audio/mix/audio_director_qm.h"
#include "game/core/text/text_format.h"
#include "game/core/utilities/extension_methods.h"
#include "game/devtools/requests/account_requests.h"
#include "game/meta/chests/model/claims/gacha_manager.h"
#include "game/meta/store/model/offers/offers_provider.h"
#include "game/online/requests/request_tracker.h"
#include "game/player/model/player_manager.h"
#include "services/backend/backend_client.h"
#include "services/games_service.h"

namespace QM {

// Lets the one mode be listed and looked up by name just like GachaVisualType. Both tables are
// static, as a reference to one is handed out.
const engine::EnumTable& EnumTableOf(DEV_GachaTestDropdown::BattleWinSequenceMode) {
    static constexpr engine::EnumMember members[] = {{"BattleWinSequence", 0}};
    static constexpr engine::EnumTable table{"BattleWinSequenceMode", members};
    return table;
}

void DEV_GachaTestDropdown::Describe(engine::TypeBuilder<DEV_GachaTestDropdown>& type) {
    type.Class<Component>("QM.DEV_GachaTestDropdown");
    ENGINE_FIELDS(m_dropDown, m_includeStaticGachas, m_includeOfferGachas, m_includeBattleWinSequences);
    type.Operation("Next", &DEV_GachaTestDropdown::Next);
}

// Builds the list anew whenever the component is enabled, in a fixed order: boxes from offers,
// then the battle sequence, then the static kinds. Without the clearing, a second enabling would
// list everything twice.
void DEV_GachaTestDropdown::OnEnabled() {
    m_gachaDropdownEntries.clear();
    const auto addMembers = [this](const engine::EnumTable& table) {
        for (const engine::EnumMember& member : table.members) m_gachaDropdownEntries.emplace_back(member.name);
    };
    // The provider is asked for only if it already exists; otherwise the list simply has no boxes
    // from offers.
    if (m_includeOfferGachas && OffersProvider::HasInstance()) {
        for (const OfferPtr& offer : OffersProvider::Instance()->GetAllActiveGlobalOffers()) {
            for (const auto& [storeId, good] : offer->customVirtualGoods) {
                // Goods without a chest are passed over. A box type sold in two offers is listed
                // twice, as nothing removes duplicates.
                if (good.gachaDef) m_gachaDropdownEntries.push_back(good.gachaDef->gachaBoxType);
            }
        }
    }
    // The value made here is never looked at. Its type alone picks the right EnumTableOf.
    if (m_includeBattleWinSequences) addMembers(EnumTableOf(BattleWinSequenceMode()));
    if (m_includeStaticGachas) addMembers(EnumTableOf(GachaVisualType()));
    // The old index may lie beyond the end of the new list, so it goes back to the first entry.
    m_selected = 0;
    ShowSelected();
}

void DEV_GachaTestDropdown::Next() {
    // Not just a shortcut: with no entries the remainder below would divide by zero.
    if (m_gachaDropdownEntries.empty()) return;
    // Wraps around: with three entries, index 2 is followed by 0.
    m_selected = (m_selected + 1) % m_gachaDropdownEntries.size();
    ShowSelected();
}

void DEV_GachaTestDropdown::ShowSelected() {
    m_dropDown->SetManualText(GetSelection().text);
}

// An entry is kept as text, and its kind is found by trying the name against both enums.
// "BattleWinSequence" fills the first field. A box type from an offer may match neither, and then
// the text alone tells what it is. With no entries all three fields are empty.
DEV_GachaTestDropdown::Selection DEV_GachaTestDropdown::GetSelection() const {
    if (m_gachaDropdownEntries.empty()) return {};
    const std::string& text = m_gachaDropdownEntries[m_selected];
    return {engine::EnumFromName<BattleWinSequenceMode>(text), engine::EnumFromName<GachaVisualType>(text), text};
}

}  // namespace QM

// --- Comets

void UIDialog_DEV_GachaTester::Describe(engine::TypeBuilder<UIDialog_DEV_GachaTester>& type) {
    type.Class<UIDialog>("UIDialog_DEV_GachaTester");
    ENGINE_FIELDS(m_gachaTypeDropdown, m_gachaCountDropdown, m_claimButton, m_logText, m_rarityColors);
    type.Operation("NextCount", &UIDialog_DEV_GachaTester::NextCount);
    type.Operation("Claim", &UIDialog_DEV_GachaTester::Claim);
    type.Operation("ShowContents", &UIDialog_DEV_GachaTester::ShowContents);
}

void UIDialog_DEV_GachaTester::OnShow() {
    UIDialog::OnShow();
    m_gachaCountDropdown->SetManualText(std::to_string(m_count));
    ShowContents();
}

// Writes a line for each drop the player could get at the present tier. A kind the server does not
// define and a kind without drops for that tier give the same message.
std::string UIDialog_DEV_GachaTester::ContentsOf(const std::string& kind) const {
    const GachaDefinition* const definition = GachaManager::GetDefinitionByType(kind);
    const GachaPotentialRewards* const drops =
        definition ? definition->GetDropsFromCombinedTier(PlayerManager::Player().Tier()) : nullptr;
    if (!drops) return "The server has no such comet.";
    std::string contents;
    const auto add = [&](const DroppableUnitStack& drop) {
        const UnitStackType type = drop.StackType();
        // Relies on the rarities standing together in the enum, from common to legendary. Types
        // outside that range are no rarity and take the general colour, since their number would
        // mean nothing to GetColorForRarity.
        const bool isRarity = type >= UnitStackType::common && type <= UnitStackType::legendary;
        const engine::Color color =
            isRarity ? m_rarityColors->GetColorForRarity(static_cast<int>(type)) : m_rarityColors->GetGeneralColor();
        // A drop of a certain unit is named by its id, any other by its type. Up to 3 of type
        // common thus reads "3 common", inside a colour tag that is closed below.
        contents += QM::Format("<color={0}>{1} {2}", QM::ExtensionMethods::ToHex(color, false), drop.MaxDrop(),
                               drop.unitId.empty() ? std::string(engine::EnumName(type)) : drop.unitId);
        // The chance is a fraction: 0.25 becomes " (25 %)", without decimals. Guaranteed drops
        // carry no number.
        if (!drop.IsGuaranteed()) contents += QM::Format(" ({0:F0} %)", 100 * drop.Chance());
        contents += "</color>\n";
    };
    std::ranges::for_each(drops->UnitDrops_Definitely(), add);
    std::ranges::for_each(drops->UnitDrops_Maybe(), add);
    // Each set is written out in full, one after another, with no mark where one ends and the next
    // begins.
    for (const auto& oneOf : drops->UnitDrops_XorSets()) std::ranges::for_each(oneOf, add);
    return contents;
}

// Reads the selection at the time of the call. The dropdown's Next does not call this, so the text
// follows a new selection only when ShowContents is called as well.
void UIDialog_DEV_GachaTester::ShowContents() {
    const auto selected = m_gachaTypeDropdown->GetSelection();
    m_logText->SetText(selected.battleWinSequence ? "What the next won battles bring" : ContentsOf(selected.text));
}

void UIDialog_DEV_GachaTester::NextCount() {
    constexpr int c_slots = 4;
    // Runs 1, 2, 3, 4 and back to 1: 4 % 4 + 1 is 1. The count is never 0, so Claim has at least
    // one to ask for.
    m_count = m_count % c_slots + 1;
    m_gachaCountDropdown->SetManualText(std::to_string(m_count));
}

void UIDialog_DEV_GachaTester::Claim() {
    const auto selected = m_gachaTypeDropdown->GetSelection();
    // Other kinds can be looked at but not claimed, and the developer is told so in place of a
    // request.
    if (!selected.battleWinSequence) return m_logText->SetText("Only a won battle's comets come by themselves.");
    // One call for each comet. The text below counts the calls made, as no result is read here.
    for (int i = 0; i < m_count; ++i) GachaManager::Dev_AwardNextMatchWinBox();
    m_logText->SetText("Asked for " + std::to_string(m_count));
}

// --- Guilds, servers

void UIDialog_GuildsTest::Describe(engine::TypeBuilder<UIDialog_GuildsTest>& type) {
    type.Class<UIDialog>("UIDialog_GuildsTest");
    type.Operation("WinBattles", &UIDialog_GuildsTest::WinBattles);
}

void UIDialog_GuildsTest::WinBattles(int count) {
    ContributeToGuildChest(count);
}

void UIServerItem::Describe(engine::TypeBuilder<UIServerItem>& type) {
    type.Class<Component>("UIServerItem");
    ENGINE_FIELDS(m_text, m_highlight, m_currentItemIndicator);
}

// Fills an item just made from the template. The config is copied, since the list it comes from
// may be a temporary one, as in UIDialog_ServerList::OnShow. The mark for the current server is
// set once here and does not move with a tap; the highlight does.
void UIServerItem::Show(UIDialog_ServerList& owner, const ServerConfig& config) {
    m_owner = engine::Ref<UIDialog_ServerList>(&owner);
    m_config = config;
    m_text->SetText(config.name);
    m_currentItemIndicator->SetActive(config.name == UIDialog_ServerList::CurrentServer());
    Highlight(false);
}

void UIServerItem::OnPointerClick(engine::PointerEvent& /*event*/) {
    // The item does not light itself up. The dialog does, since it must also darken the others.
    if (m_owner) m_owner->Choose(*this);
}

void UIDialog_ServerList::Describe(engine::TypeBuilder<UIDialog_ServerList>& type) {
    type.Class<UIDialog>("UIDialog_ServerList");
    ENGINE_FIELDS(m_scrollContent, m_infoField, m_ServerEntry);
}

std::string UIDialog_ServerList::CurrentServer() {
    return services::BackendClient::Current().settings.serverName;
}

void UIDialog_ServerList::OnShow() {
    UIDialog::OnShow();
    const ServerDestinationProvider::ServerList* const known = ServerDestinationProvider::Servers();
    // Without a known list there is still one entry, the server in use, with its other fields
    // empty.
    ShowServers(known ? known->servers : std::vector<UIServerItem::ServerConfig>{{CurrentServer(), "", ""}});
}

void UIDialog_ServerList::ShowServers(const std::vector<UIServerItem::ServerConfig>& servers) {
    // The member is emptied first and the old items are destroyed from the list taken out of it,
    // so m_items holds none that are going away. The whole scene object goes, not just the
    // component.
    for (const engine::Ref<UIServerItem>& item : std::exchange(m_items, {})) engine::Destroy(&item->sceneObject());
    for (const UIServerItem::ServerConfig& server : servers) {
        // The template must carry a UIServerItem, because the component found is used at once.
        auto& item = *engine::Instantiate(*m_ServerEntry, &*m_scrollContent).GetComponent<UIServerItem>();
        item.Show(*this, server);
        m_items.emplace_back(&item);
    }
    m_infoField->SetText("Plays on " + CurrentServer());
}

void UIDialog_ServerList::Choose(const UIServerItem& chosen) {
    // Compared by address and not by name, so exactly the tapped item lights up even if two
    // servers share a name. The connection is left as it is; only the highlight and the text
    // change.
    for (const engine::Ref<UIServerItem>& item : m_items) item->Highlight(item.Get() == &chosen);
    m_infoField->SetText(chosen.ServerName());
}

void UIDialog_ServerList::OnCloseClicked(CloseType closeType) {
    AudioDirector_QM::PlayUIAudio(UIAudioType::UI_Dud);
    UIDialog::OnCloseClicked(closeType);
}

// --- The device's account for games

void GameCenterAuthTest::Describe(engine::TypeBuilder<GameCenterAuthTest>& type) {
    type.Class<Component>("GameCenterAuthTest");
    type.Operation("OnClickedStartAuthentication", &GameCenterAuthTest::OnClickedStartAuthentication);
}

void GameCenterAuthTest::OnClickedStartAuthentication() {
    services::GamesService::Get().Authenticate(
        [self = engine::Ref<GameCenterAuthTest>(this)](bool success, const std::string& error) {
            if (!self) return;
            if (!success) return self->OnIdentityError(error);
            self->OnIdentitySuccess(services::GamesService::Get().SignedIdentity());
        });
}

// Splits "a|b|c|17" into address a, signature b, salt c and time 17, so no part may hold a '|'
// itself. With fewer parts the later strings stay empty, and a time that is no number ends in
// OnIdentityError before anything is sent.
void GameCenterAuthTest::OnIdentitySuccess(const std::string& identity) {
    std::istringstream parts(identity);
    std::string keyAddress, signature, salt, time;
    for (std::string* const part : {&keyAddress, &signature, &salt, &time}) std::getline(parts, *part, '|');
    const std::optional<std::int64_t> timestamp = QM::ParseInteger(time);
    if (!timestamp) return OnIdentityError("An identity has four parts.");
    const services::GamesService& account = services::GamesService::Get();
    // The signature goes in as an argument. The values that belong with it follow as attributes,
    // the timestamp as a number and not as text.
    auto connect = services::BackendRequest::SocialConnect("GC", signature, account.UserName(), false);
    connect.attributes["externalPlayerId"] = account.UserId();
    connect.attributes["publicKeyUrl"] = keyAddress;
    connect.attributes["salt"] = salt;
    connect.attributes["timestamp"] = *timestamp;
    GSRequestTracker::Send(connect);
}
