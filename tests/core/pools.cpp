/*
 * Follows copies of a template through their pool: Pop hands one out, ReturnToPool switches it off
 * and hangs it below the pool's node, and the next Pop uses it again. The order of the callbacks
 * is read from a text that the listeners write.
 */
#include "core/pools/object_pool.h"
#include "engine/scene/services.h"

namespace {
// The template creates these components itself, so they write into one shared static text, which
// has to be emptied between checks.
class PoolListener : public Component, public IPoolCallback {
 public:
  REFLECT(PoolListener)
  static inline std::string told;
  void OnCreateFromPool() override { told += GetNode().name + ".taken "; }
  void OnReturnToPool() override { told += GetNode().name + ".returned "; }
  void OnPop() override { told += GetNode().name + ".pop "; }
  void OnPush() override { told += GetNode().name + ".push "; }
};
}  // namespace
// Makes the type known by name, which the JSON of the template relies on.
template struct Registered<PoolListener>;

TEST(ObjectPool, RecyclesTheCopiesOfATemplate) {
  Services services;
  World world(services);
  const Template stone("stone", R"({"name": "Stone", "components": [{"type": "PoolListener"}],
                                    "children": [{"name": "Moss", "components": [{"type": "PoolListener"}]}]})");
  auto& pool = PoolManager::Instance()->PoolForObject(stone.Root());
  EXPECT_EQ(&pool, &PoolManager::Instance()->PoolForObject(stone.Root()));
  EXPECT_EQ(pool.GetNode().name, "StonePool");

  Node* first = pool.Pop([](Node& node) { PoolListener::told += node.name + ".ready "; });
  ASSERT_TRUE(first);
  // The caller's function runs before the callbacks. Creation and return are told to children too,
  // pop and push only to the root.
  EXPECT_EQ(std::exchange(PoolListener::told, {}), "Stone.ready Stone.taken Moss.taken Stone.pop ");
  first->SetParent(world.Root());
  ObjectPoolHelper::ReturnToPool(*first);
  // Returning a resting node again does nothing, so there is one push.
  ObjectPoolHelper::ReturnToPool(*first);
  EXPECT_EQ(PoolListener::told, "Stone.returned Moss.returned Stone.push ");
  EXPECT_EQ(pool.GetObjectsCount(), 1);
  EXPECT_TRUE(!first->IsActive() && first->Parent() == &pool.GetNode());

  EXPECT_EQ(pool.Pop(), first);
  Node* second = pool.Pop();
  EXPECT_NE(second, first);
  ObjectPoolHelper::ReturnToPool(*second);
  second->Destroy();  // while it rests
  EXPECT_NE(pool.Pop(), second);

  Node& foreign = world.Root().AddChild("foreign");
  const Ref<Node> ref = &foreign;
  // A node that came from no pool is destroyed instead.
  ObjectPoolHelper::ReturnToPool(foreign);
  EXPECT_FALSE(ref);
}
