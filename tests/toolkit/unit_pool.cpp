/*
 * Follows two copies of one template through a pool: taken, given back, taken again and cleared.
 * The pool keeps count of what it created, and idle copies are treated differently from those at
 * work.
 */
#include "toolkit/scene/unit_pool.h"

#include "engine/scene/services.h"
#include "engine/scene/template.h"

namespace {
class Restorable : public Component, public UnitPools::IPoolRestorable {
 public:
  REFLECT(Restorable)
  int restored = 0;
  void Restore() override { ++restored; }
};
}  // namespace
// An explicit instantiation has to stand in a namespace that encloses its template, hence outside
// the unnamed one.
template struct Registered<Restorable>;

TEST(UnitPool, TakesRestoresAndClears) {
  Services services;
  World world(services);
  const Template tile("tile", R"({"name": "Tile", "components": [{"type": "Restorable"}]})");
  auto& manager = UnitPools::PoolManager::Instance();
  auto& pool = manager.Pool();
  // Pool() without a name means the pool called "Pool"; asking for an unknown name creates none.
  EXPECT_EQ(&pool, manager.GetPool("Pool"));
  EXPECT_EQ(manager.GetPool("none"), nullptr);
  auto* first = pool.TakeObject<Restorable>(tile.Root());
  Node& second = pool.TakeObject(tile.Root());
  EXPECT_EQ(first->GetNode().Parent(), &manager.WorkAnchor());
  EXPECT_TRUE(pool.Restore(first->GetNode()));
  // Giving back twice is refused, and Restore() does not run again.
  EXPECT_FALSE(pool.Restore(first->GetNode()));
  EXPECT_TRUE(first->restored == 1 && !first->GetNode().IsActiveInTree());
  EXPECT_EQ(pool.TakeObject<Restorable>(tile.Root()), first);
  pool.Restore(second);
  manager.ClearPool("Pool");
  EXPECT_EQ(pool.CreatedCount(), 1) << "the one that works stays";
  // With true, the copy still at work goes as well.
  pool.ClearGroup(tile.Root(), true);
  EXPECT_EQ(pool.CreatedCount(), 0);
}
