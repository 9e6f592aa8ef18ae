#pragma once

#include <memory>
#include <string>

#include "game/core/messages/messaging.h"
#include "game/core/services/installed.h"
#include "game/ui/screens/show_request.h"

class BaseScreen;
class CarouselOverlay;
struct PlayerEventRecord;

// What the widgets need of the screens and features above them. Each class is handed in by whoever implements it.

namespace Messages {
// A page's object name, and whether the page is locked now.
inline constexpr QM::Message<std::string, bool> OnCarouselScreenDisabled{"OnCarouselScreenDisabled"};
// An entry in a timed event is new, or its state has changed.
inline constexpr QM::Message<std::shared_ptr<PlayerEventRecord>> OnTimedEventPlayerEntryUpdated{
    "OnTimedEventPlayerEntryUpdated"};
}  // namespace Messages

// The pages of the main menu.
class CarouselPages : public QM::Installed<CarouselPages> {
public:
    virtual ~CarouselPages() = default;

    virtual BaseScreen* GetScreen(int /*index*/) const { return nullptr; }
    virtual int GetIndex(ScreenType /*exactType*/) const { return -1; }
    virtual CarouselOverlay* SharedOverlay() const { return nullptr; }
};

// The tabs below the pages: a component, beside its other base class.
class CarouselPageTabs {
public:
    virtual void SetChildToastSuppressedState(int screenIndex, bool suppressed) = 0;
    virtual void SetHiddenCounter(int screenIndex) = 0;

protected:
    ~CarouselPageTabs() = default;
};

class UnitTooltipState : public QM::Installed<UnitTooltipState> {
public:
    virtual ~UnitTooltipState() = default;

    virtual bool IsVisible() const { return false; }
};

class StoreNotifications : public QM::Installed<StoreNotifications> {
public:
    virtual ~StoreNotifications() = default;

    virtual void ClearStoreNotifications() {}
};
