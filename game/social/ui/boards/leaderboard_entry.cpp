/*
 * Fills one row of a board, either from a social player or from a fetched entry. Both SetupEntry
 * overloads hand the shared work to Show, which resets what the row's last entrant left behind,
 * and then add score, rank text and name. A player's name is written at once, a fetched entry's
 * name waits in m_entryDisplayName for OnLateUpdate. Pictures that arrive later come in through
 * AvatarUpdated, which compares them with the player the row shows now.
 */
#include "game/social/ui/boards/leaderboard_entry.h"

#include <utility>

#include "engine/canvas/sprite.h"
#include "game/player/model/player_data.h"
#include "game/social/presence/platforms/social_manager.h"
#include "game/widgets/parts.h"

void SocialLeaderboardEntry::Describe(engine::TypeBuilder<SocialLeaderboardEntry>& type) {
    type.Class<CachedComponent>("SocialLeaderboardEntry");
    ENGINE_FIELDS(m_displayName, m_displayAltName, m_avatar, m_score, m_rank, m_backgroundImage,
                  m_backgroundSpriteStandard, m_backgroundSpriteLocalEntrant, m_backgroundSpriteTopThree,
                  m_firstPlaceSheen, m_secondPlaceSheen, m_thirdPlaceSheen, m_standardSheen, m_colorableGraphics,
                  m_enabledIfLocal, m_enabledIfNotLocal, m_enabledIfTopThree, m_enabledIfNotTopThree, m_button);
}

// --- Filling it

void SocialLeaderboardEntry::SetupEntry(SocialPlatform platform, const std::string& leaderboardId,
                                        QM::SocialPlayer* player, int rank) {
    // Without a player the row stays as it was.
    if (!player) return;
    const std::string name = player->GetName(platform, QM::PlayerNameFormat::FIRST_NAME, false, false);
    Show(player->GetUserIdForPlatform(platform), name, rank, player->IsPlayerMe());
    m_player = player;
    PopulateTextWithAlternate(m_displayName.Get(), m_displayAltName.Get(), name);
    if (m_score) m_score->SetText(FormatLabel("{0:#,0}", player->GetScore(platform, leaderboardId, false)));
    if (m_rank) m_rank->SetText(FormatLabel("#{0:#,0}", rank));
    // Show tints places 1 to 3 and no others, so a rank below 1 gets its own colour here, after
    // it.
    if (rank < 1) Tint({1, 0, 1, 1});
}

void SocialLeaderboardEntry::SetupEntry(const IGSLeaderboardEntryData& entry) {
    // Who hasn't chosen a name yet comes without.
    const std::string name = entry.displayName.empty() ? PlayerData::PlaceholderDisplayName() : entry.displayName;
    Show(entry.id, name, entry.rank, entry.isLocal);
    // A reused row may still point to a player; forgetting them keeps that player's late picture
    // off this entrant.
    m_player = nullptr;
    m_entryDisplayName = name;
    if (m_score) m_score->SetText(FormatLabel("{0:#,0}", entry.score));
    if (m_rank) m_rank->SetText(FormatLabel("{0:#,0}", entry.rank));
    // Places 1 to 3 got their sheen in Show. Any other rank, 4 or 0 alike, has to be set back
    // here, or a reused row would keep its old colour.
    if (entry.rank < 1 || entry.rank > 3) Tint(m_standardSheen);
}

void SocialLeaderboardEntry::Show(const std::string& entrantId, const std::string& name, int rank, bool isLocal) {
    m_entrantId = entrantId;
    m_displayedRank = rank;
    sceneObject().SetName("[" + std::to_string(rank) + "] " + name);
    if (m_button) m_button->SetButtonID(c_buttonHandlerIdPrefix + entrantId);
    ResetAvatar();
    // Being local wins over being in the top three: the local player at rank 2 gets the local
    // background, but still the second place's sheen and the top three's parts.
    if (m_backgroundImage)
        m_backgroundImage->SetSprite(isLocal    ? m_backgroundSpriteLocalEntrant
                                     : rank < 4 ? m_backgroundSpriteTopThree
                                                : m_backgroundSpriteStandard);
    const std::pair<const Parts&, bool> parts[] = {{m_enabledIfLocal, isLocal},
                                                   {m_enabledIfNotLocal, !isLocal},
                                                   {m_enabledIfTopThree, rank < 4},
                                                   {m_enabledIfNotTopThree, rank > 3}};
    // The lists are gone through in order, so an object that stands in two of them ends up as the
    // later one says.
    for (const auto& [objects, shown] : parts) {
        for (const engine::Ref<engine::SceneObject>& object : objects) ShowPart(object, shown);
    }
    if (rank == 1) Tint(m_firstPlaceSheen);
    if (rank == 2) Tint(m_secondPlaceSheen);
    if (rank == 3) Tint(m_thirdPlaceSheen);
    m_populated = true;
}

void SocialLeaderboardEntry::Tint(engine::Color color) const {
    for (const engine::Ref<engine::Graphic>& graphic : m_colorableGraphics) {
        if (graphic) graphic->SetColor(color);
    }
}

// --- Its name

void SocialLeaderboardEntry::PopulateTextWithAlternate(UIText* styledLabel, engine::TextLabel* plainLabel,
                                                       const std::string& text) {
    // The styled label is the one that must exist: without it the plain one isn't touched either.
    if (!styledLabel) return;
    // Has to come before Font() is asked, as the choice of label below rests on the font.
    styledLabel->LazyInitFontStyle();
    // The plain label needs all three: it exists, the styled one has a font, and that font lacks a
    // character of the text. Otherwise the styled label takes it.
    const bool isPlain = plainLabel && styledLabel->Font() && !styledLabel->Font()->HasCharacters(text);
    // The label that isn't chosen is emptied as well as hidden, so no earlier name stays in it.
    const auto fill = [&](engine::TextLabel& label, bool shown) {
        label.sceneObject().SetActive(shown);
        label.SetText(shown ? text : "");
    };
    fill(*styledLabel, !isPlain);
    if (plainLabel) fill(*plainLabel, isPlain);
}

void SocialLeaderboardEntry::OnLateUpdate() {
    // The exchange takes the name out, so the labels are filled once for each setup and later
    // updates find nothing to do.
    if (const auto name = std::exchange(m_entryDisplayName, std::nullopt))
        PopulateTextWithAlternate(m_displayName.Get(), m_displayAltName.Get(), *name);
}

void SocialLeaderboardEntry::OnDisabled() {
    m_populated = false;
    m_player = nullptr;
}

// --- Its picture

void SocialLeaderboardEntry::AvatarUpdated(const QM::SocialPlayer* player, engine::Texture* avatar) {
    // A row filled from a fetched entry has a null m_player, so a null player must be ruled out
    // before the two are compared.
    if (m_populated && player && player == m_player) SetAvatar(avatar);
}

void SocialLeaderboardEntry::SetAvatar(engine::Texture* avatar) {
    // A null picture leaves the present one in place, so a failed load doesn't blank the row.
    if (avatar && m_avatar) m_avatar->SetSprite(engine::Sprite::New(avatar, {}));
}

void SocialLeaderboardEntry::ResetAvatar() {
    if (m_avatar && SocialManager::HasInstance()) SetAvatar(SocialManager::Instance()->GetDefaultAvatar());
}
