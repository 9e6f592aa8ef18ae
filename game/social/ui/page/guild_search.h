#pragma once

#include "game/core/messages/listening.h"
#include "game/social/presence/social_messages.h"
#include "game/ui/input/input_field.h"
#include "game/ui/text/ui_text.h"

// The parts of the page for who has no guild.

// What is typed here is looked for in the guilds' names. Without a word they are recommended again.
class GuildSearchField : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<GuildSearchField>& type);

    void OnSearchSubmitted();
    void OnSearchCancelled();

    void OnEnabled() override;

private:
    static void Search(const std::string& query);

    engine::Ref<InputFieldEx> m_inputField;
};

// Whether the list shows guilds that are recommended, or that were found.
class GuildViewStateLabel : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<GuildViewStateLabel>& type);

    void OnKnownGuildDataUpdated(GuildSource type);

    void OnStarted() override;

private:
    engine::Ref<UIText> m_label;
    QM::Listening m_listening;
};

// Marks the page's root.
class GuildLandingPage : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<GuildLandingPage>& type);
};
