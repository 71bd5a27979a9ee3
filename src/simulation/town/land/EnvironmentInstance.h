// The environment of the shown town. Chooses the assets for its buildings and roads and loads them in advance.
#pragma once

#include <cstdint>
#include <functional>
#include <span>
#include <vector>

#include "foundation/Ref.h"
#include "foundation/types/Enums.h"

namespace qorv {

class EnvironmentTemplate;

class EnvironmentInstance : public Object {
  QORV_TYPE(EnvironmentInstance, Object)
 public:
  EnvironmentInstance(Enums::ENVITYPE a_type, Ref<EnvironmentTemplate> a_template, bool a_needsMeteorOutskirts);
  ~EnvironmentInstance() override;

  EnvironmentTemplate* Template() const { return m_template.Get(); }
  bool NeedsMeteorOutskirts() const { return m_needsMeteorOutskirts; }
  Enums::ENVITYPE EnvType() const;
  bool IsLoaded() const;
  int32_t OutskirtTID() const;

  void ChangeOutskirts(Enums::ENVITYPE a_type, bool a_needsMeteorOutskirts);
  void CacheAssets() const;
  void CacheAssetsAsync() const;

  // a_size: width of the building in tiles, at least 1. Despite their names, the functions do not return random values.
  int32_t GetRandomPlotHoleTID(int32_t a_size) const;
  int32_t GetRandomPlotShadowTID(int32_t a_size) const;
  int32_t GetRandomPlotLandTID(int32_t a_size) const;
  int32_t GetRandomPlotBaseDefTID(int32_t a_size) const;
  int32_t GetRandomPlotBaseGuardTID(int32_t a_size) const;
  int32_t GetRandomPlotBaseFodderTID(int32_t a_size) const;
  int32_t GetRoadVariantTID(int32_t a_index) const;  // 0 if there is none

 private:
  using Prefill = std::function<void(std::span<const int32_t> a_tids, int32_t a_count)>;
  void ForAllAssets(const Prefill& a_prefill) const;

  Ref<EnvironmentTemplate> m_template;
  bool m_needsMeteorOutskirts;
};

}  // namespace qorv
