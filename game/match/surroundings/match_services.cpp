#include "game/match/surroundings/match_services.h"

#include "game/core/services/installed.h"

MatchView& MatchView::Get() {
    return QM::Installed<MatchView>::Get();
}
void MatchView::Set(MatchView* view) {
    QM::Installed<MatchView>::Set(view);
}

LocalProfile& LocalProfile::Get() {
    return QM::Installed<LocalProfile>::Get();
}
void LocalProfile::Set(LocalProfile* profile) {
    QM::Installed<LocalProfile>::Set(profile);
}

TutorialProgress& TutorialProgress::Get() {
    return QM::Installed<TutorialProgress>::Get();
}
void TutorialProgress::Set(TutorialProgress* progress) {
    QM::Installed<TutorialProgress>::Set(progress);
}
