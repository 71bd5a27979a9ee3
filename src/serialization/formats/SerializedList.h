// The older of two classes for authored lists, used for tutorial steps, cinematic timelines, key frames and the rules
// in ClientRules.h. The list is stored as an array of lines or as XML. If both exist, the lines are used.
#pragma once

#include "engine/content/SerializedItems.h"

namespace qorv {

class SerializedList : public SerializedItems {
  QORV_TYPE(SerializedList, SerializedItems)
 public:
  SerializedList() = default;
  explicit SerializedList(const TypeInfo& a_type) : SerializedItems(a_type) {}

  void LoadList() override;
  void SaveList() override;

 private:
  std::string m_sListData;
  std::vector<std::string> m_pListCache;
};

}  // namespace qorv
