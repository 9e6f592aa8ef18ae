/*
 * Checks the pools that hand out copies of a template and take them back: naming, order of reuse,
 * filling, and what becomes of copies on reset, removal, disabled pooling and quitting. A
 * component on the template writes every notice it gets into a journal, together with whether its
 * object was active at that moment. Copies that may be destroyed are watched through a Ref, which
 * tests false once its object is gone. Before looking, the tests run a frame, so that a
 * destruction put off until then has happened.
 */
#include "game/core/pools/pool_manager.h"

#include <gmock/gmock.h>

#include "engine/base/reset.h"
#include "engine/objects/object_life.h"
#include "engine/time/loop.h"

namespace {

using engine::SceneObject;
using Group = QM::PoolManager::Group;

std::vector<std::string> journal;

class Arrow : public QM::Poolable {
public:
    static void Describe(engine::TypeBuilder<Arrow>& type) { type.Class<Poolable>("Arrow"); }
    void OnNewPoolableInstance() override { Note("made"); }
    void OnAllocFromPool() override { Note("taken"); }
    void OnReturnToPool() override { Note("returned"); }

private:
    void Note(const std::string& notice) {
        // The activity tells on which side of the switching a notice comes, which the order of the
        // notices alone would not show.
        journal.push_back(notice + (sceneObject().IsActiveInHierarchy() ? " active" : " inactive"));
    }
};

class PoolManagerTest : public testing::Test {
protected:
    PoolManagerTest() : arrow(engine::ObjectLife::NewTemplateObject("Arrow")) {
        // Added to the template, so that its copies have the component and get the notices.
        engine::ObjectLife::AddTemplateComponent(arrow, engine::TypeInfo::Of<Arrow>());
        journal.clear();
    }
    ~PoolManagerTest() override {
        engine::DestroyNow(&arrow);
        engine::ResetProcess();
    }

    // Needs an existing pool, since the pointer is dereferenced; an allocation or InitPool makes
    // one.
    int FreeArrows() const { return QM::PoolManager::GetPool(arrow)->GetFreeCount(); }

    SceneObject& arrow;
};

TEST_F(PoolManagerTest, TheCopyThatCameBackFirstIsTakenFirst) {
    // Copies are numbered from 0 within their pool. The position given becomes the local one below
    // the root of the group.
    SceneObject& first = QM::PoolManager::AllocFromPool(arrow, Group::Projectile, {1, 2, 3}, engine::Quat());
    SceneObject& second = QM::PoolManager::AllocFromPool(arrow);
    EXPECT_EQ(first.Name(), "Arrow [Inst #0]");
    EXPECT_EQ(second.Name(), "Arrow [Inst #1]");
    EXPECT_EQ(first.Parent()->Name(), "[Active Projectiles]");
    EXPECT_EQ(first.transform().LocalPosition(), (engine::Vec3{1, 2, 3}));

    QM::PoolManager::ReturnToPool(&first);
    QM::PoolManager::ReturnToPool(&second, true);
    QM::PoolManager::ReturnToPool(&first);  // is back already
    // The repeated return is ignored, otherwise there would be three free entries for two copies.
    // The first copy has waited longest and is handed out next, here through its component.
    EXPECT_EQ(FreeArrows(), 2);
    EXPECT_EQ(&QM::PoolManager::AllocFromPool(*arrow.GetComponent<Arrow>(), Group::FX)->sceneObject(), &first);
}

TEST_F(PoolManagerTest, ACopyHearsWhatHappensToIt) {
    QM::PoolManager::ReturnToPool(&QM::PoolManager::AllocFromPool(arrow, Group::Other));
    // A copy is made while off and switched on before it hears that it was taken. It hears of its
    // return while still on.
    EXPECT_THAT(journal, testing::ElementsAre("made inactive", "taken active", "returned active"));
}

TEST_F(PoolManagerTest, PoolsAreFilledUpToTheirLimit) {
    const struct {
        int numToAdd, max, freeAfterwards;
    } calls[] = {{0, 6, 0}, {2, -1, 2}, {3, 6, 6}, {3, 6, 6}, {4, -1, 6}};
    // The rows act on one pool in turn. The first makes it without any copy, the second brings it
    // to 2 and the third to 6. After that neither 3 more with a limit of 6 nor 4 more with -1 add
    // anything, so -1 does not lift the limit.
    for (const auto& call : calls) {
        QM::PoolManager::InitPool(arrow, call.numToAdd, call.max);
        EXPECT_EQ(FreeArrows(), call.freeAfterwards) << call.numToAdd << " up to " << call.max;
    }
}

TEST_F(PoolManagerTest, NothingOfAMatchOutlivesTheReset) {
    const engine::Ref<SceneObject> free = QM::PoolManager::AllocFromPool(arrow);
    QM::PoolManager::ReturnToPool(free.Get());
    const engine::Ref<SceneObject> ungrouped = QM::PoolManager::AllocFromPool(arrow);
    const engine::Ref<SceneObject> inGroup = QM::PoolManager::AllocFromPool(arrow, Group::Attackable);
    SceneObject& arena = SceneObject::New("arena");
    // Moves the roots of the groups below the arena, and the copies in them go along.
    QM::PoolManager::Instance()->SetActiveObjectParent(&arena.transform());
    EXPECT_TRUE(inGroup->IsBelow(arena));

    QM::PoolManager::Reset();
    engine::Loop::RunFrame(0.02);
    EXPECT_FALSE(inGroup);
    // The reset destroys the copy in a group but not the one taken without a group. Returning that
    // one afterwards finds no pool and destroys it as well.
    ASSERT_TRUE(ungrouped);
    QM::PoolManager::ReturnToPool(ungrouped.Get());  // its pool is gone
    engine::Loop::RunFrame(0.02);
    EXPECT_FALSE(ungrouped);

    const engine::Ref<QM::PoolManager> pools = QM::PoolManager::Instance();
    // After the reset the roots hang below the manager again, and numbering restarts at 0 with a
    // new pool. Group::Count stands for no group and has no root.
    EXPECT_EQ(pools->GetActiveRootTransform(Group::Attackable)->Parent(), &pools->transform());
    EXPECT_EQ(pools->GetActiveRootTransform(Group::Count), nullptr);
    EXPECT_EQ(QM::PoolManager::AllocFromPool(arrow).Name(), "Arrow [Inst #0]");
}

TEST_F(PoolManagerTest, TheGroupsSurviveAnArenaThatIsUnloadedFirst) {
    SceneObject& arena = SceneObject::New("arena");
    QM::PoolManager::Instance()->SetActiveObjectParent(&arena.transform());
    // The group roots are below the arena and go down with it before the reset can fetch them
    // back. A copy for a group must still find an active place afterwards.
    engine::DestroyNow(&arena);
    QM::PoolManager::Reset();
    EXPECT_TRUE(QM::PoolManager::AllocFromPool(arrow, Group::FX).IsActiveInHierarchy());
}

TEST_F(PoolManagerTest, WithoutPoolingCopiesAreDestroyed) {
    QM::PoolManager::SetPoolingEnabled(false);
    const engine::Ref<SceneObject> copy = QM::PoolManager::AllocFromPool(arrow);
    // The copy still gets its notice while active, and is then destroyed instead of being kept.
    QM::PoolManager::ReturnToPool(copy.Get());
    EXPECT_EQ(journal.back(), "returned active");
    engine::Loop::RunFrame(0.02);
    EXPECT_FALSE(copy);
}

TEST_F(PoolManagerTest, WhileTheApplicationQuitsNothingGoesBack) {
    SceneObject& copy = QM::PoolManager::AllocFromPool(arrow);
    engine::Loop::Quit();
    // The frame lets the quitting take effect. From then on a return leaves the copy alone: it
    // stays active and hears nothing.
    engine::Loop::RunFrame(0.02);
    QM::PoolManager::ReturnToPool(&copy);
    EXPECT_TRUE(copy.IsActive());
    EXPECT_EQ(journal.back(), "taken active");
}

TEST_F(PoolManagerTest, ARemovedPoolIsMadeAnewAndKeepsNothing) {
    const engine::Ref<SceneObject> free = QM::PoolManager::AllocFromPool(arrow);
    const engine::Ref<SceneObject> used = QM::PoolManager::AllocFromPool(arrow);
    QM::PoolManager::ReturnToPool(free.Get());
    // Destroys the free copy and forgets the one in use. The next allocation makes a new pool,
    // whose numbering starts at 0 again.
    QM::PoolManager::RemovePool(arrow);
    QM::PoolManager::RemovePool(arrow);  // there is none
    engine::Loop::RunFrame(0.02);
    EXPECT_FALSE(free);
    EXPECT_EQ(QM::PoolManager::AllocFromPool(arrow).Name(), "Arrow [Inst #0]");
    // This copy comes from the removed pool, so it is destroyed rather than added to the new one,
    // which therefore has none free.
    QM::PoolManager::ReturnToPool(used.Get());
    EXPECT_EQ(FreeArrows(), 0);
    engine::Loop::RunFrame(0.02);
    EXPECT_FALSE(used);
}

}  // namespace
