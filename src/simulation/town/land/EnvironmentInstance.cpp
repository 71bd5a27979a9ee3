#include "simulation/town/land/EnvironmentInstance.h"

#include <algorithm>

#include "foundation/types/Describe.h"
#include "platform/pools/PrefillHelper.h"
#include "simulation/town/land/EnvironmentManager.h"
#include "simulation/town/land/EnvironmentTemplate.h"

namespace qorv {

QORV_DESCRIBE(EnvironmentInstance) {
  type.Namespace("QorvSim.Common");
}

EnvironmentInstance::EnvironmentInstance(Enums::ENVITYPE, Ref<EnvironmentTemplate> a_template,
                                         bool a_needsMeteorOutskirts)
    : m_template(std::move(a_template)), m_needsMeteorOutskirts(a_needsMeteorOutskirts) {}
EnvironmentInstance::~EnvironmentInstance() = default;

Enums::ENVITYPE EnvironmentInstance::EnvType() const {
  return m_template->EnvironmentType;
}
bool EnvironmentInstance::IsLoaded() const {
  return !PrefillHelper::AsyncCaching();
}
int32_t EnvironmentInstance::OutskirtTID() const {
  return m_needsMeteorOutskirts ? m_template->OutskirtMeteorTID : m_template->OutskirtTID;
}

void EnvironmentInstance::ChangeOutskirts(Enums::ENVITYPE a_type, bool a_needsMeteorOutskirts) {
  m_needsMeteorOutskirts = a_needsMeteorOutskirts;
  if (EnvironmentTemplate* found = EnvironmentManager::Get().FindEnvironmentTemplate(a_type)) m_template = found;
  PrefillHelper::CacheAndPrefill(OutskirtTID(), 1);
}

// --- Preloading ---

void EnvironmentInstance::ForAllAssets(const Prefill& a_prefill) const {
  constexpr int32_t c_roadVariants = 10;
  const EnvironmentTemplate& land = *m_template;
  const auto one = [&](int32_t a_tid) { a_prefill({&a_tid, 1}, 1); };
  one(land.PlotLandTowerTID);
  a_prefill(land.RoadShapeTIDs, 1);
  a_prefill(land.RoadVariantTIDs, c_roadVariants);
  one(land.TileGridTID);
  one(land.OutskirtTID);
  one(land.OutskirtMeteorTID);
  a_prefill(land.PlotHoleTIDs, 1);
  a_prefill(land.PlotShadowTIDs, 1);
  a_prefill(land.PlotLandTIDs, 1);
  a_prefill(land.PlotBaseDefTIDs, 1);
  a_prefill(land.PlotBaseGuardTIDs, 1);
  a_prefill(land.PlotBaseFodderTIDs, 1);
  one(land.PlotBaseGooRefineryTID);
}

void EnvironmentInstance::CacheAssets() const {
  ForAllAssets(
      [](std::span<const int32_t> a_tids, int32_t a_count) { PrefillHelper::CacheAndPrefill(a_tids, a_count); });
}
void EnvironmentInstance::CacheAssetsAsync() const {
  ForAllAssets([](std::span<const int32_t> a_tids, int32_t a_count) {
    PrefillHelper::CacheAndPrefillAsync(a_tids, 1, a_count);
  });
}

// --- Choosing assets ---

static int32_t OfSize(const std::vector<int32_t>& a_tids, int32_t a_size) {
  return a_tids.at(std::min(a_tids.size(), static_cast<size_t>(a_size)) - 1);
}

int32_t EnvironmentInstance::GetRandomPlotHoleTID(int32_t a_size) const {
  return OfSize(m_template->PlotHoleTIDs, a_size);
}
int32_t EnvironmentInstance::GetRandomPlotShadowTID(int32_t a_size) const {
  return OfSize(m_template->PlotShadowTIDs, a_size);
}
int32_t EnvironmentInstance::GetRandomPlotLandTID(int32_t a_size) const {
  return OfSize(m_template->PlotLandTIDs, a_size);
}
int32_t EnvironmentInstance::GetRandomPlotBaseDefTID(int32_t a_size) const {
  return OfSize(m_template->PlotBaseDefTIDs, a_size);
}
int32_t EnvironmentInstance::GetRandomPlotBaseGuardTID(int32_t a_size) const {
  return OfSize(m_template->PlotBaseGuardTIDs, a_size);
}
int32_t EnvironmentInstance::GetRandomPlotBaseFodderTID(int32_t a_size) const {
  return OfSize(m_template->PlotBaseFodderTIDs, a_size);
}

int32_t EnvironmentInstance::GetRoadVariantTID(int32_t a_index) const {
  const std::vector<int32_t>& variants = m_template->RoadVariantTIDs;
  return a_index < 0 || static_cast<size_t>(a_index) >= variants.size() ? 0 : variants[static_cast<size_t>(a_index)];
}

}  // namespace qorv
