// The scratch of one path search, kept for the next one so that searches do not allocate. For QuadPath*.cpp only.
#pragma once

#include <memory>
#include <vector>

#include "foundation/collections/QueueList.h"
#include "simulation/units/navigation/QuadPath.h"

namespace qorv {

class QuadPath::Lists {
 public:
  Lists();
  static std::unique_ptr<Lists> Pop();
  static void Push(std::unique_ptr<Lists> a_lists);

  SortedQueueList<PathValue*> openList{2048};

  // Its child, rules and key keep old values.
  PathValue* PopPathValue(PathValue* a_parent, QuadNode* a_node, QuadPoint a_position);

 private:
  friend class QuadPath;
  static constexpr size_t c_preparedValues = 4096;

  std::vector<std::unique_ptr<PathValue>> m_pathValues;
  size_t m_pathValueListNext = 0;
};

}  // namespace qorv
