// One appearance of a building.
#pragma once

#include <string>
#include <string_view>

#include "foundation/Ref.h"

namespace qorv {

class BuildingView;
class LocalizationText;

class BuildingAppearanceTemplate final : public Object {
  QORV_TYPE(BuildingAppearanceTemplate, Object)
 public:
  static constexpr std::string_view BUILDING_APPEARANCE_TABLE = "BuildingAppearance";

  BuildingAppearanceTemplate();
  ~BuildingAppearanceTemplate() override;

  int32_t m_templateID = 0;
  int32_t m_buildingTemplateID = 0;
  Ref<LocalizationText> m_displayName;
  int32_t m_prefabID = 0;
  int32_t m_spriteTID = 0;

  std::string DisplayNameKey() const;
  int32_t GetIcon() const { return m_spriteTID; }

  // Creates the view of a building. Returns null without a presentation.
  InterfaceRef<BuildingView> Instantiate() const;
  void DoneWithObject(BuildingView* a_object) const;
  void Preload() const;
};

}  // namespace qorv
