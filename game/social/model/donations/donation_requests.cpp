#include "game/social/model/donations/donation_requests.h"

void CardDonationsMakeDonationProvider::Describe(engine::TypeBuilder<CardDonationsMakeDonationProvider>& type) {
    type.Class<TrackedResponseFlowManager>("CardDonationsMakeDonationProvider");
}

void CardDonationsRushRequestBlockTimerProvider::Describe(
    engine::TypeBuilder<CardDonationsRushRequestBlockTimerProvider>& type) {
    type.Class<TrackedResponseFlowManager>("CardDonationsRushRequestBlockTimerProvider");
}

// --- Not there yet

bool CardDonationsMakeDonationProvider::Send(const std::string& /*targetPlayerId*/, const std::string& /*unitId*/,
                                             std::uint16_t /*numberToDonate*/, MakeDonationCallback /*callback*/) {
    return false;
}

bool CardDonationsRushRequestBlockTimerProvider::Send(bool /*viaAdvert*/, RushRequestBlockTimerCallback /*callback*/) {
    return false;
}
