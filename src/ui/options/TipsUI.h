// The tips page of the options: a list that creates cards only for the visible tips.
#pragma once

#include <cstdint>
#include <vector>

#include "engine/scene/Component.h"
#include "ui/widgets/TipData.h"

namespace qorv {

class CullGameObjectPool;
class CullToRect;
class Label;

class TipEntry final : public Component {
  QORV_TYPE(TipEntry, Component)
 public:
  TipEntry();
  ~TipEntry() override;
  void RefreshView(const TipData::TipInfo& a_tip);
  void Clear() {}

 private:
  // Set by the .tree file.
  Ref<Label> m_titleText;
  Ref<Label> m_descriptionText;
};

class TipsUI final : public Component {
  QORV_TYPE(TipsUI, Component)
 public:
  TipsUI();
  ~TipsUI() override;

  void Init(Ref<TipData> a_tipData);
  void OnClose();

  void OnCreated() override;
  void OnEnabled() override;
  void OnDestroyed() override;

 private:
  void Refresh();

  // Set by the .tree file.
  int32_t m_tipDataTID = 0;
  Ref<TipEntry> m_tipEntryPrefab;
  Ref<CullToRect> m_entryList;

  std::vector<Ref<TipData::TipInfo>> m_entries;  // tips that were added to the list
  Ref<CullGameObjectPool> m_entryPool;
  Ref<TipData> m_tipData;
};

}  // namespace qorv
