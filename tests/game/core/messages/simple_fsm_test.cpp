/*
 * Checks which receiver a state machine calls when a state is entered, polled or left, and when
 * the change is announced. A state can be served by an object, by named operations of the owner or
 * by a handler function. The test component owns the machine and records the calls in a journal;
 * taking the journal empties it, so an expectation covers the steps since the last one. A second
 * test runs the example component for one frame and expects it to log nothing.
 */
#include "game/core/messages/simple_fsm.h"

#include <gmock/gmock.h>

#include "engine/base/log.h"
#include "engine/base/reset.h"
#include "engine/objects/scene_object.h"
#include "engine/time/loop.h"
#include "game/core/messages/example_fsm.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

enum class Phase { Idle, WarmUp, Firing };
const engine::EnumTable& EnumTableOf(Phase) {
    // The numbers have to match the enumerators, since the journal's texts such as "Idle enters"
    // are built from these names.
    static constexpr engine::EnumMember members[] = {{"Idle", 0}, {"WarmUp", 1}, {"Firing", 2}};
    static constexpr engine::EnumTable table{"Phase", members};
    return table;
}

class Cannon : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<Cannon>& type) {
        type.Class<engine::Component>("Cannon");
        // The operation's name is the state's name followed by the call. There is none for
        // executing, so a poll in WarmUp leaves no trace.
        type.Operation("WarmUpEnter", &Cannon::WarmUpEnter);
        type.Operation("WarmUpExit", &Cannon::WarmUpExit);
    }

    // Reaches the component through owner. Leaving is not overridden, so an exit from this state
    // adds nothing to the journal.
    class Firing : public QM::SimpleStateClass<Cannon> {
        void Enter() override { owner->Note("Firing entered"); }
        void Execute() override {
            // The change is complete when this returns: "Idle enters" and "2 to 0" are in the
            // journal before "Firing done".
            owner->phases.ChangeState(Phase::Idle);
            owner->Note("Firing done");
        }
    };

    void Note(std::string line) { journal.push_back(std::move(line)); }
    std::vector<std::string> TakeJournal() { return std::exchange(journal, {}); }

    QM::SimpleFSM<Cannon, Phase> phases{*this, [this](Phase phase, QM::StateCall call) {
                                            // Indexed by the number of the call, so the order has
                                            // to follow QM::StateCall.
                                            constexpr const char* calls[] = {" enters", " executes", " exits"};
                                            Note(std::string(engine::EnumName(phase)) + calls[static_cast<int>(call)]);
                                        }};
    std::vector<std::string> journal;

private:
    void WarmUpEnter() { Note("WarmUpEnter"); }
    void WarmUpExit() { Note("WarmUpExit"); }
};

TEST(SimpleFSM, StatesAreServedByObjectsOperationsOrTheHandler) {
    Cannon& cannon = engine::SceneObject::New().AddComponent<Cannon>();
    auto& phases = cannon.phases;
    // Added without a class, this state is served by the operations. Idle is not added at all and
    // falls to the handler.
    phases.AddState(Phase::WarmUp);
    phases.AddState<Cannon::Firing>(Phase::Firing);
    phases.OnStateChange = [&](Phase previous, Phase current) {
        cannon.Note(std::to_string(static_cast<int>(previous)) + " to " + std::to_string(static_cast<int>(current)));
    };

    // No state has been entered yet, so there is nothing to execute.
    phases.Poll();
    EXPECT_THAT(cannon.TakeJournal(), IsEmpty());

    phases.ChangeState(Phase::Idle);  // nothing to leave yet
    // Changing to the current state is ignored. The single notice "0 to 0" stems from the first
    // change, which reports Idle as the previous state too.
    phases.ChangeState(Phase::Idle);
    EXPECT_THAT(cannon.TakeJournal(), ElementsAre("Idle enters", "0 to 0"));

    phases.ChangeState(Phase::WarmUp);
    phases.Poll();  // it has no such operation
    // The second argument forces the change, so WarmUp is left and entered again. The order is
    // exit, enter, notice.
    phases.ChangeState(Phase::WarmUp, true);
    EXPECT_THAT(cannon.TakeJournal(),
                ElementsAre("Idle exits", "WarmUpEnter", "0 to 1", "WarmUpExit", "WarmUpEnter", "1 to 1"));

    phases.ChangeState(Phase::Firing);
    // Drops the entries of the change to Firing, so the next expectation shows the poll alone.
    cannon.TakeJournal();
    phases.Poll();  // the change runs inside the step
    EXPECT_THAT(cannon.TakeJournal(), ElementsAre("Idle enters", "2 to 0", "Firing done"));
    EXPECT_EQ(phases.PreviousState(), Phase::Firing);
    engine::ResetProcess();
}

TEST(SimpleFSM, TheExampleRuns) {
    std::vector<std::string> lines;
    const engine::LogSink former =
        engine::SetLogSink([&](engine::LogLevel, std::string_view line) { lines.emplace_back(line); });
    engine::SceneObject::New().AddComponent<QM::ExampleFSM>();
    engine::Loop::RunFrame(0.1);
    // The temporary sink refers to a local vector, so the former one is put back before the test
    // ends.
    engine::SetLogSink(former);
    EXPECT_THAT(lines, IsEmpty());
    engine::ResetProcess();
}

}  // namespace
