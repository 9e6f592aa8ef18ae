/*
 * Checks how requests for one record are merged into a single backend fetch and how its answer
 * reaches the screens that wait. A fake adapter answers nothing by itself but stores the callback
 * of each fetch in a vector owned by the fixture, so a test decides when a fetch ends and with
 * what. Screens ask through the fixture, which then plays the backend by calling the newest stored
 * callback.
 */
#include "game/core/data/memory_database.h"

#include <gtest/gtest.h>

namespace {

struct BoardContext : QM::DataContext<BoardContext> {
    explicit BoardContext(std::string type) : type(std::move(type)) {}
    bool IsEquals(const BoardContext& other) const override { return type == other.type; }
    std::string type;
};

struct Board {
    int version;
};

using Boards = QM::IDataAdapter<BoardContext, Board>;

struct Backend : Boards {
    explicit Backend(std::vector<Callback>& requests) : requests(requests) {}
    // Any board that exists counts as good, whatever its version, so a request after a successful
    // answer is served without another fetch.
    QM::DataQuality GetDataQuality(const BoardContext&, const Board* record) const override {
        return record ? QM::DataQuality::Good : QM::DataQuality::MissingOrInvalid;
    }
    void Retrieve(const BoardContext&, Callback callback) override { requests.push_back(callback); }
    std::vector<Callback>& requests;
};

struct Screen : engine::Object {
    void OnBoard(const BoardContext& context, const std::shared_ptr<Board>& board) {
        shown.push_back(board->version);
        // Asks again from inside the callback. A call of OnBoardAgain would add -1 to shown, and
        // the test expects {1} alone: a record that is already there is not reported through the
        // callback.
        QM::MemoryDatabase::RetrieveRecord<Board>(context, {this, &Screen::OnBoardAgain});
    }
    void OnBoardAgain(const BoardContext&, const std::shared_ptr<Board>& board) { shown.push_back(-board->version); }
    std::vector<int> shown;
};

class MemoryDatabaseTest : public testing::Test {
protected:
    MemoryDatabaseTest() {
        QM::MemoryDatabase::RegisterAdapter<BoardContext, Board>(std::make_unique<Backend>(requests));
    }
    ~MemoryDatabaseTest() override { engine::ResetProcess(); }

    std::shared_ptr<Board> Ask(Screen& screen) {
        return QM::MemoryDatabase::RetrieveRecord<Board>(global, {&screen, &Screen::OnBoard});
    }
    // Calls a copy of the stored callback, because a request made while it runs can push to the
    // vector and move its elements.
    void Answer(std::shared_ptr<Board> board) { Boards::Callback(requests.back())(global, std::move(board)); }

    const BoardContext global{"global"};
    std::vector<Boards::Callback> requests;
};

TEST_F(MemoryDatabaseTest, OneFetchTellsEveryScreen) {
    Screen first, second;
    auto closed = std::make_unique<Screen>();
    EXPECT_EQ(Ask(first), nullptr);
    // The first screen has now asked twice but is to be told once, and the closed one is gone
    // before the answer arrives.
    Ask(first), Ask(second), Ask(*closed);
    closed.reset();
    EXPECT_EQ(requests.size(), 1u);
    Answer(std::make_shared<Board>(1));
    EXPECT_EQ(first.shown, std::vector{1});
    EXPECT_EQ(second.shown, std::vector{1});
    EXPECT_EQ(Ask(first)->version, 1);
    EXPECT_EQ(requests.size(), 1u);

    // Another context value means another record, so this needs a fetch of its own.
    QM::MemoryDatabase::RetrieveRecord<Board>(BoardContext("guild"));
    EXPECT_EQ(requests.size(), 2u);
}

TEST_F(MemoryDatabaseTest, AFailedFetchChangesNothingAndMayBeRepeated) {
    Screen screen;
    Ask(screen);
    // A null board ends the fetch without telling the screen, whose handler would dereference it.
    Answer(nullptr);
    EXPECT_TRUE(screen.shown.empty());
    Ask(screen);
    EXPECT_EQ(requests.size(), 2u);
    Answer(std::make_shared<Board>(2));
    EXPECT_EQ(screen.shown, std::vector{2});
}

}  // namespace
