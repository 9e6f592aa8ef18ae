/*
 * Plays a games service and a social network, each with a pretended account of its own. An account
 * keeps whether it is signed in under its platform's key in the stored settings, and Ask lets the
 * developer choose the outcome on a card. VisibleGamesService keeps an authenticated flag besides,
 * while VisibleSocialNetwork reads the stored value directly.
 */
#include "game/devtools/stand_ins/visible_accounts.h"

#include <utility>

#include "engine/device/stored_settings.h"
#include "engine/time/loop.h"
#include "game/devtools/stand_ins/stand_in_card.h"

namespace {

constexpr std::string_view c_credentialPrefix = "stand-in:";

}  // namespace

// --- The account

std::string StandInAccount::Key() const {
    return std::string("StandIns.SignedIn.") + m_platform;
}
bool StandInAccount::IsSignedIn() const {
    return engine::StoredSettings::GetInt(Key()) != 0;
}
void StandInAccount::SignIn(bool signedIn) {
    engine::StoredSettings::SetInt(Key(), signedIn ? 1 : 0);
}

std::string StandInAccount::Credential() const {
    return std::string(c_credentialPrefix) + m_platform;
}
std::optional<std::string> StandInAccount::ProvedBy(std::string_view platform, std::string_view credential) {
    if (!credential.starts_with(c_credentialPrefix) || credential.substr(c_credentialPrefix.size()) != platform)
        return std::nullopt;
    return "marrow";
}

void StandInAccount::Ask(std::function<void(Answer)> answered) {
    const auto with = [=, this](Answer answer) {
        return [=, this] {
            // Stored before the caller is told, who can thus rely on IsSignedIn. The account must
            // outlive the card.
            if (answer == Answer::Yes) SignIn(true);
            answered(answer);
        };
    };
    // A card that goes without a choice counts as Fail.
    StandInCard::Open(std::string("Log in as ") + c_name + "?",
                      {{"Yes", with(Answer::Yes)}, {"Cancel", with(Answer::Cancel)}, {"Fail", with(Answer::Fail)}},
                      with(Answer::Fail));
}

// --- The games service

void VisibleGamesService::Authenticate(Answer answered) {
    // The exchange returns the old value, so the first call opens no card and answers Yes or
    // Cancel from the stored value. Later calls ask whoever isn't signed in.
    if (std::exchange(m_hasAskedByItself, true) && !m_account.IsSignedIn())
        return m_account.Ask([=, this](StandInAccount::Answer answer) { Answered(answer, answered); });
    const auto answer = m_account.IsSignedIn() ? StandInAccount::Answer::Yes : StandInAccount::Answer::Cancel;
    engine::Loop::Deliver([=, this] { Answered(answer, answered); });
}

void VisibleGamesService::Answered(StandInAccount::Answer answer, const Answer& answered) {
    m_isAuthenticated = answer == StandInAccount::Answer::Yes;
    // A failure comes with an empty text, unlike a cancel.
    answered(m_isAuthenticated, answer == StandInAccount::Answer::Cancel ? "canceled" : "");
}

void VisibleGamesService::SignOut() {
    m_isAuthenticated = false;
    m_account.SignIn(false);
}

// --- The social network

void VisibleSocialNetwork::Initialise(std::function<void()> completed) {
    engine::Loop::Deliver([=, this] {
        m_isInitialised = true;
        completed();
    });
}

void VisibleSocialNetwork::LogInWithReadPermissions(const Permissions& /*permissions*/, Answered answered) {
    m_account.Ask([=](StandInAccount::Answer choice) {
        Answer answer;
        if (choice == StandInAccount::Answer::Yes) answer.rawResult = "{}";
        if (choice == StandInAccount::Answer::Fail) answer.error = "It failed, as you wished.";
        answer.cancelled = choice == StandInAccount::Answer::Cancel;
        // The pointer is good only during this call, as the answer is a local.
        answered(&answer);
    });
}
