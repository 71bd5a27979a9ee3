// The current language of the game. It is empty until the first call of SetLocale. Code that shows texts should listen
// to OnLocaleChanged and update them during the event. Main thread only.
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
  const std::string& IsoCode() const { return m_isoCode; }  // "en_US"; empty until a language is set
  const std::optional<qorv::LocIsoCode>& LocIsoCode() const { return m_locIsoCode; }

  // Returns false and changes nothing if the number format of the language is unknown. Also sets Culture::Current().
  bool SetLocale(const qorv::LocIsoCode& a_locale);

  // Raised before OnLocaleChanged, so that its listeners read the new texts. StringTable must be the first listener: it
  // discards its texts before visible texts are updated.
  static Event<> OnTextsChanged;
  // Raised by every successful call of SetLocale, even if the language is the same.
  Event<const Culture&, const std::string&> OnLocaleChanged;

 private:
  const Culture* m_currentLocale;
  std::string m_isoCode;
  std::optional<qorv::LocIsoCode> m_locIsoCode;
};

}  // namespace qorv
