/*
 * Supplies shared texts and fills in their numbers. Current returns the texts of the client or an
 * empty fallback. The formatting methods choose a text by the size of a value, then add the
 * numbers as named arguments, either to a block or directly to a widget. The names, such as "NUM"
 * and "NUM2", have to match those in the mark-up of the texts. Durations in float seconds are
 * first converted to a TimeSpan, so both kinds follow the same rules.
 */
#include "localisation/LocSettings.h"

#include <cmath>

#include "engine/screen/Visual.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"
#include "localisation/MadlibBlock.h"
#include "localisation/MaskableGraphic_Extension.h"
#include "simulation/ports/ClientPort.h"

namespace qorv {

QORV_DESCRIBE_STRUCT(LocSettings::MovementTypeStrings) {
  QORV_FIELDS(m_movementType, m_text);
}

QORV_DESCRIBE(LocSettings) {
// Registers each shared text under the name of its field, so renaming a field in the list also
// changes the registered name.
#define QORV_TEXT(Name, field) type.Add(#field, &Self::field);
  QORV_SHARED_TEXTS(QORV_TEXT)
#undef QORV_TEXT
  QORV_FIELDS(m_gainedTokenEvent, m_townLevelUpEvent, m_promotionEvent, m_guildRequestAcceptedTitle,
              m_guildRequestAcceptedBody, m_guildRequestReceivedTitle, m_guildRequestReceivedBody,
              m_friendRequestReceivedTitle, m_friendRequestReceivedBody, m_movementTypeStrings);
}

// Texts that the content does not set have an empty key. They are only null if the content sets them to null.
const LocSettings& LocSettings::Current() {
  // Created once and kept for the rest of the run, so the returned reference stays valid without a
  // client.
  static const Ref<LocSettings> s_none = New<LocSettings>();
  const LocSettings* texts = ClientPort::Get().Texts();
  return texts ? *texts : *s_none;
}

LocSettings::LocSettings() {
  // Each call creates a new object, so no two fields share a text.
  const auto unset = [] { return New<LocalizationText>(LocalizationText::DEFAULT_SECTION, ""); };
#define QORV_TEXT(Name, field) field = unset();
  QORV_SHARED_TEXTS(QORV_TEXT)
#undef QORV_TEXT
  for (Ref<LocalizationText>* text :
       {&m_gainedTokenEvent, &m_townLevelUpEvent, &m_promotionEvent, &m_guildRequestAcceptedTitle,
        &m_guildRequestAcceptedBody, &m_guildRequestReceivedTitle, &m_guildRequestReceivedBody,
        &m_friendRequestReceivedTitle, &m_friendRequestReceivedBody}) {
    *text = unset();
  }
}

namespace {

TimeSpan FromSeconds(float a_seconds) {
  // Rounds because many fractions have no exact float. 0.7f is slightly less than 0.7 and would
  // give 699 milliseconds if it were cut off, but gives 700 here.
  return TimeSpan::FromMilliseconds(std::round(static_cast<double>(a_seconds) * 1000));
}

void Show(const Ref<Visual>& a_widget, LocalizationText* a_text, const char* a_name, int32_t a_value) {
  MaskableGraphic_Extension::SetText(a_widget, a_text);
  MaskableGraphic_Extension::SetMadlibArgs(a_widget, a_name, a_value, true);
}

}  // namespace

LocalizationText* LocSettings::GetMovementTypeString(EMovementType a_movementType) const {
  // If a type is listed twice, the first record wins.
  for (const MovementTypeStrings& record : m_movementTypeStrings) {
    if (record.m_movementType == a_movementType) return record.m_text.Get();
  }
  return nullptr;
}

LocalizationText* LocSettings::GetQorvGameEventMessage(const std::string& a_localizationKey) const {
  // The list holds copies of the references, but the fields keep the texts alive after the loop,
  // so the plain pointer remains valid.
  for (const Ref<LocalizationText>& text : {m_gainedTokenEvent, m_townLevelUpEvent, m_promotionEvent}) {
    // The content may have set a text to null, hence the check before the key is read.
    if (text && text->Key() == a_localizationKey) return text.Get();
  }
  return nullptr;
}

// Chooses the text by the largest unit that is at least 1. 1 day, 5 hours and 59 minutes give NUM
// 1 and NUM2 5, and the minutes are dropped. 2 hours and 40 seconds give only NUM 2 and the short
// text, because the minutes are 0.
LocalizationText* LocSettings::GetTimeText(TimeSpan a_timeSpan, MadlibBlock& a_madlibs) const {
  const auto fill = [&](int32_t a_large, int32_t a_small, LocalizationText* a_one, LocalizationText* a_both) {
    a_madlibs.AddArg("NUM", a_large);
    if (a_small < 1) return a_one;
    a_madlibs.AddArg("NUM2", a_small);
    return a_both;
  };
  if (a_timeSpan.TotalDays() >= 1) {
    return fill(a_timeSpan.Days(), a_timeSpan.Hours(), NumDaysAbbreviation(), NumDaysAndHours());
  }
  if (a_timeSpan.TotalHours() >= 1) {
    return fill(a_timeSpan.Hours(), a_timeSpan.Minutes(), NumHoursAbbreviation(), NumHoursAndMinutes());
  }
  // The small value of 0 makes fill return its first text, so the null passed as the second one is
  // never used.
  if (a_timeSpan.TotalMinutes() >= 1) return fill(a_timeSpan.Minutes(), 0, NumMinutesAbbreviation(), nullptr);
  return fill(a_timeSpan.Seconds(), 0, NumSecondsAbbreviation(), nullptr);
}

std::string LocSettings::GetTimeString(TimeSpan a_timeSpan) const {
  MadlibBlock block;
  LocalizationText* text = GetTimeText(a_timeSpan, block);
  return text ? text->GetStringWithFormat(block) : "";
}

std::string LocSettings::GetTimeString(float a_timeInSecs) const {
  return GetTimeString(FromSeconds(a_timeInSecs));
}

void LocSettings::FormatWithTime(const Ref<Visual>& a_text, TimeSpan a_timeSpan) const {
  if (!a_text) return;
  const auto block = New<MadlibBlock>();
  LocalizationText* text = GetTimeText(a_timeSpan, *block);
  MaskableGraphic_Extension::SetText(a_text, text, block.Get());
}

void LocSettings::FormatWithTime(const Ref<Visual>& a_text, float a_timeInSecs) const {
  FormatWithTime(a_text, FromSeconds(a_timeInSecs));
}

void LocSettings::FormatWithCombatTime(const Ref<Visual>& a_text, TimeSpan a_timeSpan) const {
  const auto block = New<MadlibBlock>();
  // From one minute on, the seconds are shown even if they are 0, unlike in GetTimeText. 75
  // seconds give 1 and 15, 60 seconds give 1 and 0, and 45 seconds give only NUM 45.
  const bool hasMinutes = a_timeSpan.TotalMinutes() >= 1;
  block->AddArg("NUM", hasMinutes ? a_timeSpan.Minutes() : a_timeSpan.Seconds());
  if (hasMinutes) block->AddArg("NUM2", a_timeSpan.Seconds());
  MaskableGraphic_Extension::SetText(a_text, hasMinutes ? NumMinutesAndSeconds() : NumSecondsAbbreviation(),
                                     block.Get());
}

void LocSettings::FormatWithTimeSpanApproximation(const Ref<Visual>& a_text, TimeSpan a_timeSpan,
                                                  bool a_supportSeconds) const {
  // The units are tested from the largest down, so a smaller one is reached only if those above it
  // are below 1. 1 day and 23 hours are shown as 1 day.
  if (a_timeSpan.Days() >= 1) return Show(a_text, NumDays(), "NUM", a_timeSpan.Days());
  if (a_timeSpan.Hours() >= 1) return Show(a_text, NumHours(), "NUM", a_timeSpan.Hours());
  if (a_timeSpan.Minutes() >= 1) return Show(a_text, NumMinutes(), "NUM", a_timeSpan.Minutes());
  // With seconds, a duration of 0 still shows "0 seconds" wording, and only negative durations
  // reach the last line. Without seconds, everything below a minute does.
  if (a_supportSeconds && a_timeSpan >= TimeSpan()) return Show(a_text, NumSeconds(), "NUM", a_timeSpan.Seconds());
  MaskableGraphic_Extension::SetText(a_text, OnlineNow());
}

std::string LocSettings::FormatTimeSpanToActivityString(TimeSpan a_timeSpan) const {
  const double days = a_timeSpan.TotalDays();
  // A limit belongs to the longer period: exactly 7 days count as within a fortnight, and exactly
  // 14 as more than one.
  LocalizationText* text = days >= 14  ? OnlineMoreThanFortnight()
                           : days >= 7 ? OnlineWithinFortnight()
                           : days >= 1 ? OnlineWithinWeek()
                                       : OnlineWithinDay();
  return text ? text->Text() : "";
}

LocalizationText* LocSettings::GetTileCountLocText(FixedValue a_range, bool a_convert, bool a_descriptive) const {
  return GetTileCountLocText(a_range.ToFloat(), a_convert, a_descriptive);
}

LocalizationText* LocSettings::GetTileCountLocText(float a_range, bool a_convert, bool /*a_descriptive*/) const {
  constexpr float unitsOfATile = 11;
  // The limit of 100 is in tiles. With a_convert, 1100 units are exactly 100 tiles and still get
  // the tile text, while 1111 units are 101 tiles and count as everywhere.
  return (a_convert ? a_range / unitsOfATile : a_range) > 100 ? EverywhereStat() : TilesStat();
}

void LocSettings::SetAsMultipleText(const Ref<Visual>& a_text, int32_t a_value) const {
  Show(a_text, MultipleGenericNumber(), GENERIC_NUMBER_MADLIB, a_value);
}

void LocSettings::SetAsNumberText(const Ref<Visual>& a_text, int32_t a_value, bool a_showPlus) const {
  // a_showPlus alone decides on the plus. The sign of a_value is not checked, so the caller has to
  // do that.
  Show(a_text, a_showPlus ? PlusGenericNumber() : GenericNumber(), GENERIC_NUMBER_MADLIB, a_value);
}

void LocSettings::SetAsNumberRangeText(const Ref<Visual>& a_text, int32_t a_minValue, int32_t a_maxValue) const {
  // The text is set before its arguments, and only the last argument passes true. Keep both when
  // adding an argument. The two limits are shown as given, without being put in order.
  MaskableGraphic_Extension::SetText(a_text, NumberRange());
  MaskableGraphic_Extension::SetMadlibArgs(a_text, "MIN", a_minValue, false);
  MaskableGraphic_Extension::SetMadlibArgs(a_text, "MAX", a_maxValue, true);
}

void LocSettings::SetAsNumberOutOfNumber(const Ref<Visual>& a_text, int32_t a_currValue, int32_t a_maxValue) const {
  MaskableGraphic_Extension::SetText(a_text, NumberOutOfNumberText());
  MaskableGraphic_Extension::SetMadlibArgs(a_text, "CUR", a_currValue, false);
  MaskableGraphic_Extension::SetMadlibArgs(a_text, "MAX", a_maxValue, true);
}

LocalizationText* LocSettings::GetNthText(int32_t a_int) const {
  LocalizationText* const texts[] = {FirstText(), SecondText(),  ThirdText(),  FourthText(), FifthText(),
                                     SixthText(), SeventhText(), EighthText(), NinthText(),  TenthText()};
  // The array starts at 0, so 1 selects the first entry and 10 the last. The check comes before
  // the access and sends 0, 11 and negative numbers to Nothing.
  return a_int >= 1 && a_int <= 10 ? texts[a_int - 1] : Nothing();
}

}  // namespace qorv
