#include "ui/options/TipsUI.h"

#include <algorithm>

#include "assets/AssetCacher.h"
#include "engine/screen/Label.h"
#include "foundation/types/Describe.h"
#include "ui/base/UIUtils.h"
#include "ui/widgets/CullToRect.h"

namespace qorv {

QORV_DESCRIBE(TipEntry) {
  QORV_FIELDS(m_titleText, m_descriptionText);
}
QORV_DESCRIBE(TipsUI) {
  QORV_FIELDS(m_tipDataTID, m_tipEntryPrefab, m_entryList);
  QORV_METHODS(OnClose);
}

namespace {

class TipCullNodeData final : public PoolCullNodeData {
 public:
  TipCullNodeData(Ref<CullGameObjectPool> a_pool, Ref<TipData::TipInfo> a_tip)
      : PoolCullNodeData(std::move(a_pool)), m_data(std::move(a_tip)) {}
  bool Contains(const Object* a_object) const override { return a_object == m_data.Get(); }

 protected:
  void GetPoolInstance() override {
    PoolCullNodeData::GetPoolInstance();
    TipEntry* entry = m_instance ? m_instance->Get<TipEntry>() : nullptr;
    if (entry) entry->RefreshView(*m_data);
  }

 private:
  Ref<TipData::TipInfo> m_data;
};

}  // namespace

TipEntry::TipEntry() = default;
TipEntry::~TipEntry() = default;
TipsUI::TipsUI() = default;
TipsUI::~TipsUI() = default;

void TipEntry::RefreshView(const TipData::TipInfo& a_tip) {
  UIUtils::SetText(m_titleText, a_tip.TitleText());
  UIUtils::SetText(m_descriptionText, a_tip.DescriptionText());
}

void TipsUI::OnCreated() {
  if (m_tipEntryPrefab) m_entryPool = New<CullGameObjectPool>(&m_tipEntryPrefab->Owner(), &Owner());
}

void TipsUI::OnEnabled() {
  if (!m_tipData) Init(AssetCacher::Get().CacheAsset<TipData>(m_tipDataTID));
}

void TipsUI::Init(Ref<TipData> a_tipData) {
  m_tipData = std::move(a_tipData);
  Refresh();
}

void TipsUI::Refresh() {
  constexpr size_t c_shownAtOnce = 6;
  if (!m_tipData || !m_entryList) return;
  for (size_t i = 0; i < m_tipData->TipInfos().size(); ++i) {
    const Ref<TipData::TipInfo>& tip = m_tipData->TipInfos()[i];
    if (std::ranges::count(m_entries, tip) > 0) continue;
    const auto node = New<TipCullNodeData>(m_entryPool, tip);
    m_entries.push_back(tip);
    m_entryList->AddCullNode(node);
    node->SetCullState(i < c_shownAtOnce);
  }
}

void TipsUI::OnClose() {
  Destroy(&Owner());
}

void TipsUI::OnDestroyed() {
  if (m_entryPool) m_entryPool->Clear();
}

}  // namespace qorv
