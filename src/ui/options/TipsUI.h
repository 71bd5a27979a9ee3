// The tips of the options: a list of cards, of which only those in view exist.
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
  // Set in the tree.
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

  // Set in the tree.
  int32_t m_tipDataTID = 0;
  Ref<TipEntry> m_tipEntryPrefab;
  Ref<CullToRect> m_entryList;

  std::vector<Ref<TipData::TipInfo>> m_entries;  // those that have a card
  Ref<CullGameObjectPool> m_entryPool;
  Ref<TipData> m_tipData;
};

}  // namespace qorv
