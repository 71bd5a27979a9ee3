/*
 * Measures decimal arithmetic, splitting a date and turning numbers into text. In each loop an
 * operand first goes through DoNotOptimize, so that the compiler must treat it as changed and
 * cannot work out the result once in advance.
 */
#include <benchmark/benchmark.h>

#include "foundation/text/Decimal.h"
#include "foundation/text/Fill.h"
#include "foundation/text/Numbers.h"
#include "foundation/time/DateTime.h"

namespace qorv {
namespace {

Decimal Of(std::string_view a_text) {
  Decimal value;
  // The outcome is not checked, so callers must pass a valid number.
  Decimal::TryParse(a_text, value);
  return value;
}

void DecimalAdd(benchmark::State& a_state) {
  // The operands have two and three decimal places, so they must be brought to the same scale
  // before the sum 1234.625 can be formed.
  Decimal left = Of("1234.50"), right = Of("0.125");
  for (auto _ : a_state) {
    benchmark::DoNotOptimize(left);
    benchmark::DoNotOptimize(left + right);
  }
}
BENCHMARK(DecimalAdd);

void DecimalDivide(benchmark::State& a_state) {
  // This quotient, about 3.254, has no finite decimal form, so the division runs to the full
  // precision.
  Decimal left = Of("9.99"), right = Of("3.07");
  for (auto _ : a_state) {
    benchmark::DoNotOptimize(left);
    benchmark::DoNotOptimize(left / right);
  }
}
BENCHMARK(DecimalDivide);

void DateToParts(benchmark::State& a_state) {
  DateTime date(2026, 3, 7, 14, 5, 9);
  for (auto _ : a_state) {
    benchmark::DoNotOptimize(date);
    DateTime::Calendar day = date.ToCalendar();
    // The sum, here 2064, uses all six parts, so the compiler cannot leave out any of them.
    benchmark::DoNotOptimize(day.year + day.month + day.day + date.Hour() + date.Minute() + date.Second());
  }
}
BENCHMARK(DateToParts);

void FillTwoNumbers(benchmark::State& a_state) {
  int whole = 1234;
  for (auto _ : a_state) {
    benchmark::DoNotOptimize(whole);
    benchmark::DoNotOptimize(Fill("tick {0} of {1}", whole, 98765));
  }
}
BENCHMARK(FillTwoNumbers);

void FillTwoFormattedNumbers(benchmark::State& a_state) {
  double amount = 1234567.5;
  for (auto _ : a_state) {
    benchmark::DoNotOptimize(amount);
    // Covers grouping with one decimal place and padding with zeros, as opposed to the plain
    // numbers above.
    benchmark::DoNotOptimize(Fill("{0:N1} and {1:0000}", amount, 12));
  }
}
BENCHMARK(FillTwoFormattedNumbers);

void DoubleToText(benchmark::State& a_state) {
  double amount = 1234567.5;
  for (auto _ : a_state) {
    benchmark::DoNotOptimize(amount);
    benchmark::DoNotOptimize(ToText(amount));
  }
}
BENCHMARK(DoubleToText);

}  // namespace
}  // namespace qorv
