// The older of the two authored lists, for tutorial actions, cinematic timelines and key frames. Its text is an array
// of lines or XML; the lines count where both are there.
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
