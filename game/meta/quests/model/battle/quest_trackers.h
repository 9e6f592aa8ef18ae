#pragma once

#include <map>
#include <string>
#include <string_view>

#include "game/core/messages/listening.h"
#include "game/core/messages/message_table.h"

class LockstepEntityReference;
class Player;

// Counts one kind of event during a battle, from its making on.
class IQuestTracker {
public:
    virtual ~IQuestTracker() = default;

    virtual const std::map<std::string, int>& TrackerData() const = 0;  // how often, by the unit it was done with
    virtual void Shutdown() = 0;                                        // the counts stay
};

// Events about units. With a filter only those of that player count.
class UnitCountQuestTracker : public IQuestTracker, public QM::MessageTarget {
public:
    using Event = QM::Message<LockstepEntityReference*>;
    static const Event* FindEvent(std::string_view messageName);  // none: it can't be counted

    UnitCountQuestTracker(std::string messageName, Player* ownerFilter);

    const std::map<std::string, int>& TrackerData() const override { return m_trackerMap; }
    void Shutdown() override { m_listening.Stop(); }
    virtual void OnTrackedEventOccurred(LockstepEntityReference* entityRef);

private:
    std::map<std::string, int> m_trackerMap;
    const std::string m_messageName;
    Player* const m_ownerFilter;
    QM::Listening m_listening;
};

// Events about players. They count for the local player's general, whoever they were about.
class PlayerEventCounterQuestTracker : public IQuestTracker, public QM::MessageTarget {
public:
    using Event = QM::Message<Player*>;
    static const Event* FindEvent(std::string_view messageName);  // none: it can't be counted

    PlayerEventCounterQuestTracker(std::string messageName, Player* ownerFilter);

    const std::map<std::string, int>& TrackerData() const override { return m_counterDictionary; }
    void Shutdown() override { m_listening.Stop(); }

private:
    void OnTrackedEventOccurred(Player* player);

    std::map<std::string, int> m_counterDictionary;
    const std::string m_messageName;
    Player* const m_ownerFilter;
    QM::Listening m_listening;
};
