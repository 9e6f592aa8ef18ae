/*
 * Declares the test dialogs that the developers' menu can bring up, the parts they are made of,
 * and the definitions that make them known as dialogs. The chest dropdown holds names and an
 * index, and the comet dialog asks it for a Selection whenever it needs one. Server items and
 * their dialog know each other: the dialog makes and keeps the items, and an item calls back when
 * tapped. The last class stands alone and hands a signed identity to the backend.
 */
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "game/meta/chests/records/gacha_types.h"
#include "game/online/providers/server_connection_provider.h"
#include "game/ui/dialogs/dialog.h"
#include "game/ui/input/buttons/button.h"
#include "game/ui/text/ui_text.h"
#include "game/widgets/display/rarity/rarity_colors.h"

namespace QM {

// The kinds of chests to try out. Its button goes on to the next.
class DEV_GachaTestDropdown : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<DEV_GachaTestDropdown>& type);

    // Has a single value, so that an optional of it answers whether the entry is the battle
    // sequence.
    enum class BattleWinSequenceMode { BattleWinSequence };
    friend const engine::EnumTable& EnumTableOf(BattleWinSequenceMode);

    // One entry seen three ways. The text is what the list holds; the optionals are filled if it
    // is also the name of a value in their enum.
    struct Selection {
        std::optional<BattleWinSequenceMode> battleWinSequence;
        std::optional<GachaVisualType> staticGachaType;
        std::string text;
    };
    Selection GetSelection() const;
    // Refers to the live list, which OnEnabled clears and fills again. Copy it to keep it longer.
    const std::vector<std::string>& Entries() const { return m_gachaDropdownEntries; }
    void Next();

    void OnEnabled() override;

private:
    void ShowSelected();

    engine::Ref<UIButton_Cor> m_dropDown;
    // Read in OnEnabled, so a change shows the next time the component is enabled.
    bool m_includeStaticGachas = true, m_includeOfferGachas = true, m_includeBattleWinSequences = true;

    std::vector<std::string> m_gachaDropdownEntries;
    // Below the number of entries whenever there are any. OnEnabled resets it and Next wraps it,
    // so GetSelection can index without a further check.
    std::size_t m_selected = 0;
};

}  // namespace QM

// Tells what each kind of comet holds for the player, and gives those of won battles.
class UIDialog_DEV_GachaTester : public UIDialog {
public:
    static void Describe(engine::TypeBuilder<UIDialog_DEV_GachaTester>& type);

    void NextCount();
    void Claim();
    void ShowContents();
    void OnShow() override;

private:
    // Gives text ready for the label, with colour tags, or a message if there is nothing to list.
    std::string ContentsOf(const std::string& kind) const;

    engine::Ref<QM::DEV_GachaTestDropdown> m_gachaTypeDropdown;
    engine::Ref<UIButton_Cor> m_gachaCountDropdown, m_claimButton;
    engine::Ref<UIText> m_logText;
    engine::Ref<RarityColors> m_rarityColors;

    // Between 1 and 4; see NextCount.
    int m_count = 1;
};

// What else takes a guild hours.
class UIDialog_GuildsTest : public UIDialog {
public:
    static void Describe(engine::TypeBuilder<UIDialog_GuildsTest>& type);

    void WinBattles(int count);  // for its comet
};

// Needed ahead of the item, which refers to its dialog while the dialog keeps a list of items.
class UIDialog_ServerList;

// A server in the list. A tap shows which it is.
class UIServerItem : public engine::Component, public engine::PointerClickHandler {
public:
    static void Describe(engine::TypeBuilder<UIServerItem>& type);

    using ServerConfig = ServerDestinationProvider::ServerConfig;
    // Must come before the item is used: until then it has no owner to report a tap to and no name
    // to give.
    void Show(UIDialog_ServerList& owner, const ServerConfig& config);
    void Highlight(bool highlighted) { m_highlight->SetActive(highlighted); }
    const std::string& ServerName() const { return m_config.name; }

    void OnPointerClick(engine::PointerEvent& event) override;

private:
    engine::Ref<UIText> m_text;
    engine::Ref<engine::SceneObject> m_highlight, m_currentItemIndicator;
    // May be empty, before Show or once the dialog is gone. OnPointerClick tests it for that
    // reason.
    engine::Ref<UIDialog_ServerList> m_owner;
    ServerConfig m_config;
};

class UIDialog_ServerList : public UIDialog {
public:
    static void Describe(engine::TypeBuilder<UIDialog_ServerList>& type);

    // Static, so that an item can compare its own name with it while being filled.
    static std::string CurrentServer();
    // Replaces the items of an earlier call, so it can be called again with a new list.
    void ShowServers(const std::vector<UIServerItem::ServerConfig>& servers);
    // Expects one of the dialog's own items. Any other would darken the whole list, since no
    // address would match.
    void Choose(const UIServerItem& chosen);

    void OnShow() override;
    void OnCloseClicked(CloseType closeType) override;

private:
    engine::Ref<engine::SceneObject> m_scrollContent, m_ServerEntry;
    engine::Ref<UIText> m_infoField;

    // Filled by ShowServers and walked by Choose. An item missing from it would never be lit, nor
    // destroyed with the rest.
    std::vector<engine::Ref<UIServerItem>> m_items;
};

using DialogInstance_DEV_GachaTester = DialogInstance<UIDialog_DEV_GachaTester, class DialogDefinition_DEV_GachaTester>;
// Instance and definition name each other. The alias above declares this class in passing, within
// its template arguments, which is why the alias has to come first. The two pairs below are built
// the same way.
class DialogDefinition_DEV_GachaTester : public DialogDefinition_Base<DialogInstance_DEV_GachaTester> {
public:
    DialogDefinition_DEV_GachaTester() : DialogDefinition_Base(true) {}
};
using DialogInstance_GuildsTest = DialogInstance<UIDialog_GuildsTest, class DialogDefinition_GuildsTest>;
class DialogDefinition_GuildsTest : public DialogDefinition_Base<DialogInstance_GuildsTest> {
public:
    DialogDefinition_GuildsTest() : DialogDefinition_Base(true) {}
};
using DialogInstance_ServerList = DialogInstance<UIDialog_ServerList, class DialogDefinition_ServerList>;
class DialogDefinition_ServerList : public DialogDefinition_Base<DialogInstance_ServerList> {
public:
    DialogDefinition_ServerList() : DialogDefinition_Base(true) {}
};

// Signs in with the device's account for games, and has the backend connect it.
class GameCenterAuthTest : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<GameCenterAuthTest>& type);

    void OnClickedStartAuthentication();
    void OnIdentitySuccess(const std::string& identity);  // "key's address|signature|salt|timestamp"
    // Both ways to fail end here, a refused sign-in and an identity that cannot be split. Neither
    // sends anything to the backend.
    void OnIdentityError(const std::string& /*error*/) {}
};
