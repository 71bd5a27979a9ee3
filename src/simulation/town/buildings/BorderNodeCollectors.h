// Implementations of IBorderNodeAccumulator for BuildingInstance::GetBorderNodes. They select the nearest border node,
// all clear ones or a random one.
#pragma once

#include <unordered_set>
#include <vector>

#include "simulation/town/buildings/BuildingInstance.h"
#include "simulation/units/navigation/NodePassageRules.h"

namespace qorv {

class RandomManager;

class ClosestNodeSelector final : public BuildingInstance::IBorderNodeAccumulator {
 public:
  void Init(FixedVector2 a_originalPos, FixedVector2 a_bestGuess);
  bool Found() const { return m_found; }
  FixedVector2 FoundPos() const { return m_foundPos; }
  void AccumulateBorderNode(FixedVector3 a_node) override;
  void AccumulateFallbackTile(FixedVector3 /*a_tile*/) override {}

 private:
  bool m_found = false;
  FixedValue m_closestDist;
  FixedVector2 m_originalPos;
  FixedVector2 m_foundPos;
};

class PopulateClearNodes final : public BuildingInstance::IBorderNodeAccumulator {
 public:
  // Results are appended to a_nodes.
  void Init(const NodePassageRules& a_rules, const GridData& a_grid, std::vector<FixedVector3>& a_nodes);
  void Init(const NodePassageRules& a_rules, const GridData& a_grid, std::unordered_set<FixedVector3>& a_nodes);
  void AccumulateBorderNode(FixedVector3 a_node) override;
  void AccumulateFallbackTile(FixedVector3 /*a_tile*/) override {}

 private:
  const GridData* m_grid = nullptr;
  NodePassageRules m_rules;
  std::vector<FixedVector3>* m_cleareNodesFixed = nullptr;
  std::unordered_set<FixedVector3>* m_clearNodesHashSetFixed = nullptr;
};

class RandomNodeSelector final : public BuildingInstance::IBorderNodeAccumulator {
 public:
  RandomNodeSelector(const NodePassageRules& a_rules, const GridData& a_grid, RandomManager& a_random)
      : m_rules(a_rules), m_grid(a_grid), m_random(a_random) {}
  void AccumulateBorderNode(FixedVector3 a_node) override;
  void AccumulateFallbackTile(FixedVector3 a_tile) override { m_fallbackTiles.push_back(a_tile); }
  FixedVector3 SelectNode() const;  // random clear node, or a tile of the building if there is none

 private:
  std::vector<FixedVector3> m_surroundingNodes;
  std::vector<FixedVector3> m_fallbackTiles;
  const NodePassageRules m_rules;
  const GridData& m_grid;
  RandomManager& m_random;
};

}  // namespace qorv
