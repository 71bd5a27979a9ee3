// Loads the credits from the content: sections with leads and contributors, whose names are texts in the localization
// table "Credits". Created when the credits screen is first opened.
#pragma once

#include <string>
#include <vector>

#include "simulation/game/CoreManager.h"

namespace qorv {

class LocalizationText;

class QorvCreditsEntryTemplate final : public Object {
  QORV_TYPE(QorvCreditsEntryTemplate, Object)
 public:
  static constexpr const char* c_titleSeperator = "-";

  QorvCreditsEntryTemplate();
  ~QorvCreditsEntryTemplate() override;

  std::string GetFullDisplayName() const;
  // Compares the keys of the names in alphabetical order.
  int CompareTo(const QorvCreditsEntryTemplate& a_obj) const;

  std::string TitleLocKey;  // empty: no title
  std::string NameLocKey;
  Ref<LocalizationText> TitleLocText;
  Ref<LocalizationText> CreditsText;
};

class QorvCreditsSectionTemplate final : public Object {
  QORV_TYPE(QorvCreditsSectionTemplate, Object)
 public:
  QorvCreditsSectionTemplate();
  ~QorvCreditsSectionTemplate() override;

  bool HasTitle() const { return !SectionTitleLocKey.empty(); }
  void SortContributors();  // does nothing unless SortContributers is set

  std::string SectionTitleLocKey;
  Ref<LocalizationText> SectionTitleText;
  std::vector<Ref<QorvCreditsEntryTemplate>> m_leads;
  std::vector<Ref<QorvCreditsEntryTemplate>> m_contributors;
  bool SortContributers = false;
};

// The asset that contains the credits.
class QorvCreditsManifestContainer final : public TemplateObject {
  QORV_TYPE(QorvCreditsManifestContainer, TemplateObject)
 public:
  std::vector<Ref<QorvCreditsSectionTemplate>> m_sectionData;
};

class QorvCreditsManager final : public ManagerOf<QorvCreditsManager> {
  QORV_TYPE(QorvCreditsManager, CoreManager)
 public:
  static constexpr int32_t QORV_CREDITS_MANIFEST_TID = 841023623;
  static constexpr const char* LOC_TABLE = "Credits";

  class QorvCreditsManifest final : public CoreManifest {
    QORV_TYPE(QorvCreditsManifest, CoreManifest)
   public:
    bool InitFromAsset(TemplateObject* a_asset) override;
    std::vector<Ref<QorvCreditsSectionTemplate>> m_sectionData;
  };

  QorvCreditsManager();
  void InitializeManager() override;

  Ref<QorvCreditsManifest> Manifest;  // null if the asset does not exist
};

}  // namespace qorv
