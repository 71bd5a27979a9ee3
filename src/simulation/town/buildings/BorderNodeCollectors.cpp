#include "simulation/town/buildings/BorderNodeCollectors.h"

#include "simulation/game/RandomManager.h"
#include "simulation/town/grid/GridData.h"

namespace qorv {

void ClosestNodeSelector::Init(FixedVector2 a_originalPos, FixedVector2 a_bestGuess) {
  m_found = false;
  m_closestDist = FixedValue::MaxValue;
  m_originalPos = a_originalPos;
  m_foundPos = a_bestGuess;
}
void ClosestNodeSelector::AccumulateBorderNode(FixedVector3 a_node) {
  const FixedValue distance = FixedVector2::SqrDistance(a_node.xz(), m_originalPos);
  if (distance >= m_closestDist) return;
  m_found = true;
  m_closestDist = distance;
  m_foundPos = a_node.xz();
}

void PopulateClearNodes::Init(const NodePassageRules& a_rules, const GridData& a_grid,
                              std::vector<FixedVector3>& a_nodes) {
  m_rules = a_rules;
  m_grid = &a_grid;
  m_cleareNodesFixed = &a_nodes;
}
void PopulateClearNodes::Init(const NodePassageRules& a_rules, const GridData& a_grid,
                              std::unordered_set<FixedVector3>& a_nodes) {
  m_rules = a_rules;
  m_grid = &a_grid;
  m_cleareNodesFixed = nullptr;
  m_clearNodesHashSetFixed = &a_nodes;
}
void PopulateClearNodes::AccumulateBorderNode(FixedVector3 a_node) {
  if (!m_grid->IsNodeClear(a_node, m_rules)) return;
  if (m_cleareNodesFixed) {
    m_cleareNodesFixed->push_back(a_node);
  } else {
    m_clearNodesHashSetFixed->insert(a_node);
  }
}

void RandomNodeSelector::AccumulateBorderNode(FixedVector3 a_node) {
  if (m_grid.IsNodeClear(a_node, m_rules)) m_surroundingNodes.push_back(a_node);
}
FixedVector3 RandomNodeSelector::SelectNode() const {
  const std::vector<FixedVector3>& nodes = m_surroundingNodes.empty() ? m_fallbackTiles : m_surroundingNodes;
  if (nodes.empty()) return {};
  return nodes[static_cast<size_t>(m_random.NextInt(0, static_cast<int32_t>(nodes.size())))];
}

}  // namespace qorv
