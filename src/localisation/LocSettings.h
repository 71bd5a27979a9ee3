// Texts that are shared by many screens, and functions that format durations, ranges and counts. The content sets the
// texts. Use LocSettings::Current() to access them.
#pragma once

#include <string>
#include <vector>

#include "engine/content/TemplateObject.h"
#include "foundation/math/FixedValue.h"
#include "foundation/time/TimeSpan.h"
#include "simulation/units/EMovementType.h"

namespace qorv {

// Declarations are enough here, because the header uses these classes only through pointers,
// references and Ref. Code that calls their methods has to include their headers.
class LocalizationText;
class MadlibBlock;
class Visual;

// The name of the function that returns the text, and the field that the content sets.
#define QORV_SHARED_TEXTS(TEXT)                                                                    \
  TEXT(Nothing, m_nothing)                                                                         \
  TEXT(AndTxt, m_andTxt)                                                                           \
  TEXT(GenericMessageText, m_genericMessageText)                                                   \
  TEXT(GenericNumber, m_genericNumber)                                                             \
  TEXT(RedGenericNumber, m_redGenericNumber)                                                       \
  TEXT(GenericPercent, m_genericPercent)                                                           \
  TEXT(QuestionMark, m_questionMark)                                                               \
  TEXT(PlusGenericNumber, m_plusGenericNumber)                                                     \
  TEXT(PlusGenericPercent, m_plusGenericPercent)                                                   \
  TEXT(PlusNumUnits, m_plusNumUnits)                                                               \
  TEXT(NumUnits, m_numUnits)                                                                       \
  TEXT(MultipleGenericNumber, m_multipleGenericNumber)                                             \
  TEXT(MultiAttackGenericNumber, m_multiAttackGenericNumber)                                       \
  TEXT(ThousandsSeparator, m_thousandsSeparator)                                                   \
  TEXT(DecimalSeparator, m_decimalSeparator)                                                       \
  TEXT(ProgressAmount, m_progressAmount)                                                           \
  TEXT(NumberRange, m_numberRangeText)                                                             \
  TEXT(NumberOutOfNumberText, m_numberOutOfNumberText)                                             \
  TEXT(FirstText, m_firstText)                                                                     \
  TEXT(SecondText, m_secondText)                                                                   \
  TEXT(ThirdText, m_thirdText)                                                                     \
  TEXT(FourthText, m_fourthText)                                                                   \
  TEXT(FifthText, m_fifthText)                                                                     \
  TEXT(SixthText, m_sixthText)                                                                     \
  TEXT(SeventhText, m_seventhText)                                                                 \
  TEXT(EighthText, m_eighthText)                                                                   \
  TEXT(NinthText, m_ninthText)                                                                     \
  TEXT(TenthText, m_tenthText)                                                                     \
  TEXT(RateOfFireText, m_rateOfFireText)                                                           \
  TEXT(TilesStat, m_tilesStat)                                                                     \
  TEXT(TilesRadiusStat, m_tilesRadiusStat)                                                         \
  TEXT(EverywhereStat, m_everywhereStat)                                                           \
  TEXT(MeleeStat, m_meleeStat)                                                                     \
  TEXT(NumSecs, m_numSecs)                                                                         \
  TEXT(Instant, m_instant)                                                                         \
  TEXT(InspectionAlienOrbDMGStatBlock, m_inspectionAlienOrbDMGStatBlock)                           \
  TEXT(AoEStatBlock, m_aoeStatBlock)                                                               \
  TEXT(DamageStatBlock, m_damageStatBlock)                                                         \
  TEXT(UnitManagementNumBuildings, m_unitManagementNumBuildings)                                   \
  TEXT(UnitManagementNumUnits, m_unitManagementNumUnits)                                           \
  TEXT(TownXP, m_townXP)                                                                           \
  TEXT(StatTooltipArtifactCategoryInstance, m_statTooltipArtifactCategoryInstance)                 \
  TEXT(StatTooltipArtifactCategorySpawn, m_statTooltipArtifactCategorySpawn)                       \
  TEXT(StatTooltipArtifactCategoryPower, m_statTooltipArtifactCategoryPower)                       \
  TEXT(StatTooltipArtifactAreaRange, m_statTooltipArtifactAreaRange)                               \
  TEXT(StatTooltipArtifactCooldown, m_statTooltipArtifactCooldown)                                 \
  TEXT(StatTooltipArtifactDamage, m_statTooltipArtifactDamage)                                     \
  TEXT(StatTooltipArtifactHealth, m_statTooltipArtifactHealth)                                     \
  TEXT(StatTooltipArtifactAttackRange, m_statTooltipArtifactAttackRange)                           \
  TEXT(StatTooltipArtifactMoveSpeed, m_statTooltipArtifactMoveSpeed)                               \
  TEXT(StatTooltipUnusableArtifactCategoryInstance, m_statTooltipUnusableArtifactCategoryInstance) \
  TEXT(StatTooltipUnusableArtifactCategorySpawn, m_statTooltipUnusableArtifactCategorySpawn)       \
  TEXT(StatTooltipUnusableArtifactCategoryPower, m_statTooltipUnusableArtifactCategoryPower)       \
  TEXT(StatTooltipUnusableArtifactAreaRange, m_statTooltipUnusableArtifactAreaRange)               \
  TEXT(StatTooltipUnusableArtifactCooldown, m_statTooltipUnusableArtifactCooldown)                 \
  TEXT(StatTooltipUnusableArtifactDamage, m_statTooltipUnusableArtifactDamage)                     \
  TEXT(StatTooltipUnusableArtifactHealth, m_statTooltipUnusableArtifactHealth)                     \
  TEXT(StatTooltipUnusableArtifactAttackRange, m_statTooltipUnusableArtifactAttackRange)           \
  TEXT(StatTooltipUnusableArtifactMoveSpeed, m_statTooltipUnusableArtifactMoveSpeed)               \
  TEXT(NumDays, m_numDays)                                                                         \
  TEXT(NumHours, m_numHours)                                                                       \
  TEXT(NumMinutes, m_numMinutes)                                                                   \
  TEXT(NumSeconds, m_numSeconds)                                                                   \
  TEXT(NumDaysAbbreviation, m_numDaysAbbreviation)                                                 \
  TEXT(NumHoursAbbreviation, m_numHoursAbbreviation)                                               \
  TEXT(NumMinutesAbbreviation, m_numMinutesAbbreviation)                                           \
  TEXT(NumSecondsAbbreviation, m_numSecondAbbreviation)                                            \
  TEXT(NumDaysAndHours, m_numDaysAndHours)                                                         \
  TEXT(NumHoursAndMinutes, m_numHoursAndMinutes)                                                   \
  TEXT(NumMinutesAndSeconds, m_numMinutesAndSeconds)                                               \
  TEXT(OnlineNow, m_onlineNow)                                                                     \
  TEXT(OnlineWithinDay, m_onlineWithinDay)                                                         \
  TEXT(OnlineWithinWeek, m_onlineWithinWeek)                                                       \
  TEXT(OnlineWithinFortnight, m_onlineWithinFortnight)                                             \
  TEXT(OnlineMoreThanFortnight, m_onlineMoreThanFortnight)                                         \
  TEXT(CannotPlaceBuildingHere, m_cannotPlaceBuildingHere)                                         \
  TEXT(PlaceBuildingsToExit, m_placeBuildingsToExit)                                               \
  TEXT(NoTowerPadsLeft, m_noTowerPadsLeft)                                                         \
  TEXT(MoveModeOnStartup, m_moveModeOnStartup)                                                     \
  TEXT(MoveModeSaved, m_moveModeSaved)                                                             \
  TEXT(CombatNotEnoughGoo, m_combatNotEnoughGoo)                                                   \
  TEXT(VictoryPVPMessageTitle, m_victoryPVPMessageTitle)                                           \
  TEXT(FailurePVPMessageTitle, m_failurePVPMessageTitle)                                           \
  TEXT(PvPMatchmakingError, m_pvPMatchmakingError)                                                 \
  TEXT(Error, m_error)                                                                             \
  TEXT(GlobalPlayerHandleInvalid, m_globalPlayerHandleInvalid)                                     \
  TEXT(GlobalPlayerHandleTaken, m_globalPlayerHandleTaken)                                         \
  TEXT(GlobalPlayerHandleInternalError, m_globalPlayerHandleInternalError)                         \
  TEXT(MasterLT, m_masterLT)                                                                       \
  TEXT(OfficerLT, m_officerLT)                                                                     \
  TEXT(MemberLT, m_memberLT)                                                                       \
  TEXT(RemovedFromGuildTitle, m_removedFromGuildTitle)                                             \
  TEXT(RemovedFromGuildMessage, m_removedFromGuildMessage)                                         \
  TEXT(NoGuildText, m_noGuildText)                                                                 \
  TEXT(CloseFriendsServiceDisabled, m_closeFriendsServiceDisabled)                                 \
  TEXT(CloseFriendsLoginToFacebookForInvite, m_closeFriendsLoginToFacebookForInvite)               \
  TEXT(CloseFriendAbandonInvite, m_closeFriendAbandonInvite)                                       \
  TEXT(CloseFriendCollectRewardError, m_closeFriendCollectRewardError)                             \
  TEXT(PurchaseCanceled, m_purchaseCanceled)                                                       \
  TEXT(PurchaseStoreOffline, m_purchaseStoreOffline)                                               \
  TEXT(PurchaseReceiptVerification, m_purchaseReceiptVerification)                                 \
  TEXT(PurchasePendingMustComplete, m_purchasePendingMustComplete)                                 \
  TEXT(PurchasePendingWait, m_purchasePendingWait)                                                 \
  TEXT(PurchaseCouldNotVerifyFunds, m_purchaseCouldNotVerifyFunds)                                 \
  TEXT(PurchaseGenericResult, m_purchaseGenericResult)                                             \
  TEXT(PurchaseTokenError, m_purchaseTokenError)                                                   \
  TEXT(PurchaseDMOfferFailed, m_purchaseDMOfferFailed)                                             \
  TEXT(ArtifactInventoryFull, m_artifactInventoryFull)                                             \
  TEXT(ArtifactStore, m_artifactStore)                                                             \
  TEXT(StoreDelayedCrystalPackDsc, m_storeDelayedCrystalPackDsc)

// Holds the shared texts as fields and offers the functions that choose among them. The list above
// is expanded several times with different meanings of QORV_TEXT: here for the getters and the
// fields, and in the source file for the registration and the initial values. A new shared text
// therefore needs only one new line in the list. The texts outside the list are written out by
// hand in each of these places. The methods are const and keep no results, so formatting one value
// does not affect the next.
class LocSettings final : public TemplateObject {
  // Belongs together with QORV_DESCRIBE in the source file, which lists the fields of the type.
  QORV_TYPE(LocSettings, TemplateObject)
 public:
  // Asks the ClientPort again at each call. Call it where a text is needed instead of keeping the
  // reference, which would still point to the empty texts if it was taken before the client had
  // any.
  static const LocSettings& Current();  // the texts of the client; all empty if there is no client

  // Name of the argument for a text that is inserted into a general message. It has to match the
  // name in the mark-up of that text.
  static constexpr const char* GENERIC_MESSAGE_MADLIB = "TEXT";
  // Name of the argument that SetAsMultipleText and SetAsNumberText fill. The functions for
  // durations write "NUM" themselves, so changing this constant does not change them.
  static constexpr const char* GENERIC_NUMBER_MADLIB = "NUM";

  // Connects a way of moving with its text. The records form a list that GetMovementTypeString
  // searches from the front.
  struct MovementTypeStrings {
    // Goes with QORV_DESCRIBE_STRUCT in the source file. A new field has to be added there as well
    // to be registered.
    QORV_STRUCT(MovementTypeStrings)
    EMovementType m_movementType = EMovementType::None;
    // Null until it is set, unlike the fields of LocSettings, which the constructor fills.
    // GetMovementTypeString can thus return null even for a type that is in the list.
    Ref<LocalizationText> m_text;
  };

  // Gives each single text an object with an empty key, so that the getters do not return null for
  // texts that the content leaves out. The list of movement types stays empty.
  LocSettings();

// Turns each entry of the list into a getter. The list names getter and field separately because
// they do not always match, as with NumberRange and m_numberRangeText. The pointer belongs to this
// object, so a caller that keeps it longer needs a Ref of its own. It is null if the content has
// set the text to null, so check it before calling a method on it.
#define QORV_TEXT(Name, field) \
  LocalizationText* Name() const { return field.Get(); }
  // QORV_TEXT is defined just before each use of the list and removed right after, so that the
  // next use can give it another meaning.
  QORV_SHARED_TEXTS(QORV_TEXT)
#undef QORV_TEXT

  // Returns null if there is no text for exactly that type.
  LocalizationText* GetMovementTypeString(EMovementType a_movementType) const;
  // Returns the chat message for a game event by its key, or null.
  LocalizationText* GetQorvGameEventMessage(const std::string& a_localizationKey) const;

  // Formats a duration in days and hours, hours and minutes, only minutes, or only seconds, rounded down: "1d 5h",
  // "2h", "59m", "30s". The numbers are added to a_madlibs.
  LocalizationText* GetTimeText(TimeSpan a_timeSpan, MadlibBlock& a_madlibs) const;
  // Returns the finished string of GetTimeText, so 26 hours give the text for days and hours with
  // 1 and 2. The result is empty if the chosen text is null.
  std::string GetTimeString(TimeSpan a_timeSpan) const;
  // Rounds to whole milliseconds first. 59.9996 seconds become 60,000 milliseconds and are shown
  // as one minute, while 59.9 seconds are still shown as 59 seconds.
  std::string GetTimeString(float a_timeInSecs) const;
  // Shows the same text as GetTimeString, but passes the text and its numbers to the widget
  // separately. Does nothing if a_text is null.
  void FormatWithTime(const Ref<Visual>& a_text, TimeSpan a_timeSpan) const;
  // Converts the seconds in the same way as GetTimeString, so a widget and a string show the same
  // duration for the same value.
  void FormatWithTime(const Ref<Visual>& a_text, float a_timeInSecs) const;
  // Shows minutes and seconds. Only for durations below an hour.
  void FormatWithCombatTime(const Ref<Visual>& a_text, TimeSpan a_timeSpan) const;
  // Shows only the largest unit, or "online now" for durations below the smallest one.
  void FormatWithTimeSpanApproximation(const Ref<Visual>& a_text, TimeSpan a_timeSpan, bool a_supportSeconds) const;
  // Describes how long ago a player was last online.
  std::string FormatTimeSpanToActivityString(TimeSpan a_timeSpan) const;

  // a_range is in tiles, or in world units if a_convert is true.
  LocalizationText* GetTileCountLocText(FixedValue a_range, bool a_convert, bool a_descriptive) const;
  // Does the work for both overloads; the one with a FixedValue only converts its range. The
  // result is the text for "everywhere" above 100 tiles, and the one for tiles otherwise. The
  // range is not filled in, so the caller has to add the number.
  LocalizationText* GetTileCountLocText(float a_range, bool a_convert, bool a_descriptive) const;

  // Shows a_value in the text for multiples. The value goes in as the argument NUM, so the content
  // decides how the number is marked as a multiple.
  void SetAsMultipleText(const Ref<Visual>& a_text, int32_t a_value) const;
  // Shows a_value in the plain text, or in the one with a plus if a_showPlus is true. Pass false
  // for negative numbers, as the sign plays no part in the choice.
  void SetAsNumberText(const Ref<Visual>& a_text, int32_t a_value, bool a_showPlus) const;
  // Fills the arguments MIN and MAX of one text. Equal limits are not merged into a single number,
  // so 3 and 3 are still shown as a range.
  void SetAsNumberRangeText(const Ref<Visual>& a_text, int32_t a_minValue, int32_t a_maxValue) const;
  // Fills the arguments CUR and MAX, as for 3 out of 10. a_currValue is not limited to a_maxValue,
  // so 12 out of 10 is shown like that.
  void SetAsNumberOutOfNumber(const Ref<Visual>& a_text, int32_t a_currValue, int32_t a_maxValue) const;
  // Returns "first" to "tenth", or an empty text for other numbers.
  LocalizationText* GetNthText(int32_t a_int) const;

 private:
// Turns each entry of the same list into the field behind its getter. The Ref keeps the text alive
// for as long as this object holds it.
#define QORV_TEXT(Name, field) Ref<LocalizationText> field;
  // The fields are created in the order of the list. The getters, the constructor and the
  // registration use the names, so entries can be moved without changing what a getter returns.
  QORV_SHARED_TEXTS(QORV_TEXT)
#undef QORV_TEXT
  Ref<LocalizationText> m_gainedTokenEvent;
  // The three event texts have no getter and are found by their key through
  // GetQorvGameEventMessage. Another event text has to be added to the declaration, the
  // constructor, the registration and the search in that method. If it is left out of the search,
  // its key gives null.
  Ref<LocalizationText> m_townLevelUpEvent;
  // Searched last of the event texts, so an earlier one with the same key would be returned in its
  // place.
  Ref<LocalizationText> m_promotionEvent;
  // Texts for notification mails. The client does not use them.
  Ref<LocalizationText> m_guildRequestAcceptedTitle;
  // Like the other texts for requests, it is outside the shared list and has no getter. It is only
  // given an initial value and registered, so that the content can set it.
  Ref<LocalizationText> m_guildRequestAcceptedBody;
  Ref<LocalizationText> m_guildRequestReceivedTitle;
  Ref<LocalizationText> m_guildRequestReceivedBody;
  Ref<LocalizationText> m_friendRequestReceivedTitle;
  Ref<LocalizationText> m_friendRequestReceivedBody;
  // Set by the content and empty otherwise, in which case GetMovementTypeString returns null for
  // every type. Each type should appear once, since records after the first match are not reached.
  std::vector<MovementTypeStrings> m_movementTypeStrings;
};

}  // namespace qorv
