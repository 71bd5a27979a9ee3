// The language that the game is shown in. It begins with no language at all (an empty name) and changes by SetLocale
// only. Who shows texts listens to OnLocaleChanged, and reads them again inside that call. Main thread only.
#pragma once

#include <optional>
#include <string>

#include "foundation/events/Event.h"
#include "foundation/text/Culture.h"
#include "localisation/LocIsoCode.h"
#include "platform/instances/Singleton.h"

namespace qorv {

class LogSubSystem;

class QVLocale : public Singleton<QVLocale> {
  QORV_TYPE(QVLocale, Singleton<QVLocale>)
 public:
  static LogSubSystem& SubSys;

  QVLocale();

  std::string Name() const { return std::string(m_currentLocale->name); }  // "en-US"
  const Culture& CurrentLocale() const { return *m_currentLocale; }
  const Culture& NumberFormat() const { return *m_currentLocale; }
  std::string GroupSeparator() const { return std::string(m_currentLocale->groupSign); }
  const std::string& IsoCode() const { return m_isoCode; }  // "en_US" once a language was set
  const std::optional<qorv::LocIsoCode>& LocIsoCode() const { return m_locIsoCode; }

  // False when nothing is known of its numbers; nothing changes then. Numbers that are shown follow it.
  bool SetLocale(const qorv::LocIsoCode& a_locale);

  // Also when the language stays the same.
  Event<const Culture&, const std::string&> OnLocaleChanged;

 private:
  const Culture* m_currentLocale;
  std::string m_isoCode;
  std::optional<qorv::LocIsoCode> m_locIsoCode;
};

}  // namespace qorv
