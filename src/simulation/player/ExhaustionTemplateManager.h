// The kinds of exhaustion. Units that fight at certain points of interest are exhausted until a reset day or until the
// player pays.
#pragma once

#include <array>
#include <map>
#include <string>
#include <vector>

#include "foundation/json/QorvTime.h"
#include "simulation/game/CoreManager.h"

namespace qorv {

class LocalizationText;

// Stores until when units stay exhausted.
class ExhaustionAutoResetHandler : public Object {
  QORV_TYPE(ExhaustionAutoResetHandler, Object)
 public:
  virtual bool IsStillValid() const = 0;
  virtual DateTime GetUTCAutoResetTime() const = 0;
  virtual void ForceSetResetTime(const DateTime& a_utcTime) = 0;
};

class ExhaustionAutoResetInfo : public Object {
  QORV_TYPE(ExhaustionAutoResetInfo, Object)
 public:
  enum class ExhaustionType : int32_t { Daily, Weekly };

  ExhaustionAutoResetInfo() = default;
  ExhaustionAutoResetInfo(ExhaustionType a_type, int32_t a_days)
      : m_exhaustionType(a_type),
        m_duration(a_type == ExhaustionType::Daily ? a_days : 0),
        m_resetDay(a_type == ExhaustionType::Weekly ? a_days : 0) {}

  Ref<ExhaustionAutoResetHandler> CreateResetHandler(const DateTime& a_now) const;

  ExhaustionType m_exhaustionType = ExhaustionType::Daily;
  int32_t m_duration = 0;  // days; for Daily
  int32_t m_resetDay = 0;  // 0 (Sunday) to 6; for Weekly
};
QORV_ENUM(ExhaustionAutoResetInfo::ExhaustionType)

class ExhaustionTemplate : public Object {
  QORV_TYPE(ExhaustionTemplate, Object)
 public:
  static constexpr const char* EXHAUSTION_NAME_TABLE = "ExhaustionName";

  ExhaustionTemplate();
  ~ExhaustionTemplate() override;

  bool CanPayToResetLibrary() const { return !m_libraryResetCost.empty(); }
  int32_t GetLibraryResetCost(int32_t a_unitCount) const;

  int32_t m_templateID = 0;
  std::string m_debugName;
  int32_t m_unitResetCost = 0;              // TP for one unit
  std::vector<int32_t> m_libraryResetCost;  // TP for all units, by their number; the last value also applies to more
  Ref<ExhaustionAutoResetInfo> m_autoResetInfo;
  std::vector<int32_t> m_exhaustionCounts = std::vector<int32_t>(4);
  Ref<LocalizationText> DisplayName;
};

// The asset with the kinds of exhaustion.
class ExhaustionTemplateManifestContainer : public TemplateObject {
  QORV_TYPE(ExhaustionTemplateManifestContainer, TemplateObject)
 public:
  std::vector<Ref<ExhaustionTemplate>> m_exhaustionTemplates;
};

class ExhaustionTemplateManager : public ManagerOf<ExhaustionTemplateManager> {
  QORV_TYPE(ExhaustionTemplateManager, CoreManager)
 public:
  static constexpr int32_t EXHAUSTION_TEMPLATE_MANIFEST_TID = 2127547259;

  class ExhaustionTemplateManifest : public CoreManifest {
    QORV_TYPE(ExhaustionTemplateManifest, CoreManifest)
   public:
    bool InitFromAsset(TemplateObject* a_asset) override;
    void OnPostLoad();

    std::vector<Ref<ExhaustionTemplate>> m_exhaustionTemplates;
    // By template id. The first of duplicates is kept.
    std::map<int32_t, Ref<ExhaustionTemplate>> ExhaustionTemplateMap;
  };

  ExhaustionTemplateManager();
  ~ExhaustionTemplateManager() override;
  void InitializeManager() override;

  bool IsValidID(int32_t a_id) const { return GetTemplate(a_id) != nullptr; }
  ExhaustionTemplate* GetTemplate(int32_t a_id) const;
  static ExhaustionTemplate* Find(int32_t a_id) { return Get().GetTemplate(a_id); }

  Ref<ExhaustionTemplateManifest> Manifest;
};

}  // namespace qorv
