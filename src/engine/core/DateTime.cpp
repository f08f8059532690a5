/*
 * Does calendar arithmetic on tick counts and converts dates to and from text and a packed 64-bit
 * number. Make() checks calendar fields and turns them into ticks, for the constructor as well as
 * for Parse(). ToText() and Parse() walk their patterns through TakePiece(), and the ISO functions
 * build on these two. Offsets between local and universal time come from Clock, so local
 * conversions depend on its zone and date settings at the time of the call.
 */
#include "engine/core/DateTime.h"

#include <algorithm>
#include <chrono>
#include <cmath>
#include <limits>
#include <stdexcept>

#include "engine/core/Clock.h"
#include "engine/core/Text.h"

namespace {

constexpr std::int64_t PER_DAY = 86400 * TimeSpan::PER_SECOND;
constexpr std::int64_t MAX_TICKS = 3'652'059 * PER_DAY - 1;  // the last moment of year 9999
constexpr std::int64_t UNIX_DAYS = 719'162;                  // from the first day of year 1 to 1970

// The binary form: the two highest bits hold the kind, the others the ticks. A local date can be before year
// 1 in universal time: its negative ticks wrap round.
constexpr std::uint64_t TICKS_MASK = 0x3FFF'FFFF'FFFF'FFFF;
// One more than TICKS_MASK: -1 tick, cut to 62 bits, reads as TICKS_MODULUS - 1.
constexpr std::int64_t TICKS_MODULUS = 0x4000'0000'0000'0000;
constexpr std::uint64_t LOCAL_MARK = 0x8000'0000'0000'0000;
constexpr std::uint64_t UNIVERSAL_MARK = 0x4000'0000'0000'0000;

// Ticks must not be negative, since the division rounds towards zero and would give the wrong day.
std::chrono::year_month_day Calendar(std::int64_t ticks) {
    return std::chrono::sys_days(std::chrono::days(ticks / PER_DAY - UNIX_DAYS));
}

std::optional<DateTime> Make(int year, int month, int day, int hour, int minute, int second,
                             DateTime::Kind kind) {
    std::chrono::year_month_day date{std::chrono::year(year), std::chrono::month(unsigned(month)),
                                     std::chrono::day(unsigned(day))};
    // ok() refuses days such as 30 February. The range of years keeps the ticks between 0 and
    // MAX_TICKS.
    if (!date.ok() || year < 1 || year > 9999 || hour < 0 || hour > 23 || minute < 0 || minute > 59 ||
        second < 0 || second > 59)
        return {};
    std::int64_t days = std::chrono::sys_days(date).time_since_epoch().count() + UNIX_DAYS;
    std::int64_t seconds = hour * 3600 + minute * 60 + second;
    return DateTime(days * PER_DAY + seconds * TimeSpan::PER_SECOND, kind);
}

// Removes `digits` digits from the front of the text and returns their value, or -1 if there are fewer.
int TakeNumber(std::string_view& text, std::size_t digits) {
    if (text.size() < digits) return -1;
    int number = 0;
    for (char c : text.substr(0, digits)) {
        if (c < '0' || c > '9') return -1;
        number = number * 10 + (c - '0');
    }
    // Digits are removed only on success; after -1 the text is unchanged.
    text.remove_prefix(digits);
    return number;
}

// Pads with zeros but never shortens: with 2 digits, 7 becomes 07 and 2026 stays 2026.
void Put(std::string& text, std::int64_t number, std::size_t digits) {
    std::string part = std::to_string(number);
    if (part.size() < digits) text.append(digits - part.size(), '0');
    text += part;
}

// The next piece of a date pattern: a repeated letter such as yyyy, or literal text without its quotes.
struct Piece {
    char letter = 0;  // 0: literal
    std::size_t count = 1;
    std::string_view literal;
};
// The pattern must not be empty. At least one character is removed each time, so the loops over a
// pattern end. "yyyy-MM" gives four y, a literal "-" and two M.
Piece TakePiece(std::string_view& pattern) {
    char c = pattern[0];
    std::size_t end = pattern.size();
    if (c == '\'') {
        // Without a closing quote, the rest of the pattern is literal.
        std::size_t close = std::min(pattern.find('\'', 1), end);
        Piece piece{0, 1, pattern.substr(1, close - 1)};
        pattern.remove_prefix(std::min(close + 1, end));
        return piece;
    }
    std::size_t count = std::min(pattern.find_first_not_of(c), end);
    if (std::string_view("yMdHmsf").find(c) == std::string_view::npos) count = 1;
    // A pattern letter standing alone is literal too; a field needs at least two.
    Piece piece{count > 1 ? c : '\0', count, pattern.substr(0, count)};
    pattern.remove_prefix(count);
    return piece;
}

// Indexed by 7 minus the number of decimals, this scales a fraction of a second to or from ticks.
constexpr std::int64_t POWERS[] = {1, 10, 100, 1000, 10'000, 100'000, 1'000'000, 10'000'000};

}  // namespace

TimeSpan TimeSpan::FromSeconds(double seconds) {
    double ticks = std::round(seconds * double(PER_SECOND));
    constexpr auto MOST = std::numeric_limits<std::int64_t>::max();
    if (std::isnan(ticks)) return {};
    // double(MOST) rounds up to 2^63, which no longer fits, hence >=. The lower limit is -MOST
    // rather than the minimum so that DateTime's subtraction can negate the span.
    if (std::abs(ticks) >= double(MOST)) return TimeSpan(ticks < 0 ? -MOST : MOST);
    return TimeSpan(std::int64_t(ticks));
}

DateTime::DateTime(int year, int month, int day, int hour, int minute, int second, Kind kind) {
    auto made = Make(year, month, day, hour, minute, second, kind);
    if (!made)
        throw std::out_of_range(
            Format("there is no date {}-{}-{} {}:{}:{}", year, month, day, hour, minute, second));
    *this = *made;
}

DateTime DateTime::Now() {
    return UtcNow().ToLocal();
}
DateTime DateTime::UtcNow() {
    return Clock::UniversalDate();
}
DateTime DateTime::FromUnixSeconds(std::int64_t seconds) {
    return DateTime((UNIX_DAYS * 86400 + seconds) * TimeSpan::PER_SECOND, Kind::Universal);
}

DateTime DateTime::ToLocal() const {
    if (kind == Kind::Local) return *this;
    // Adding a span keeps the kind of the date, so the result has to be marked local separately.
    return DateTime((*this + Clock::UtcOffsetAt(*this, false)).ticks, Kind::Local);
}
DateTime DateTime::ToUniversal() const {
    if (kind == Kind::Universal) return *this;
    return DateTime((*this - Clock::UtcOffsetAt(*this, true)).ticks, Kind::Universal);
}
DateTime DateTime::operator+(TimeSpan span) const {
    std::int64_t sum;
    // If the sum doesn't fit into 64 bits, the sign of the span tells which end of the range was
    // passed.
    if (__builtin_add_overflow(ticks, span.Ticks(), &sum)) sum = span.Ticks() < 0 ? 0 : MAX_TICKS;
    return DateTime(std::clamp<std::int64_t>(sum, 0, MAX_TICKS), kind);
}
std::int64_t DateTime::UnixSeconds() const {
    // Ticks aren't negative, so the division rounds down: half a second before 1970 gives -1.
    return ToUniversal().ticks / TimeSpan::PER_SECOND - UNIX_DAYS * 86400;
}

int DateTime::Year() const {
    return int(Calendar(ticks).year());
}
int DateTime::Month() const {
    return int(unsigned(Calendar(ticks).month()));
}
int DateTime::Day() const {
    return int(unsigned(Calendar(ticks).day()));
}
int DateTime::DayOfYear() const {
    return int((ticks - DateTime(Year(), 1, 1).ticks) / PER_DAY) + 1;
}
int DateTime::Hour() const {
    // The time of day is what remains after whole days, which the TimeSpan getters drop by their
    // modulo.
    return TimeSpan(ticks).Hours();
}
int DateTime::Minute() const {
    return TimeSpan(ticks).Minutes();
}
int DateTime::Second() const {
    return TimeSpan(ticks).Seconds();
}
int DateTime::Millisecond() const {
    return int(ticks % TimeSpan::PER_SECOND / 10'000);
}
DateTime DateTime::Date() const {
    return DateTime(ticks - ticks % PER_DAY, kind);
}

std::int64_t DateTime::ToBinary() const {
    if (kind != Kind::Local)
        return std::int64_t(std::uint64_t(ticks) | (kind == Kind::Universal ? UNIVERSAL_MARK : 0));
    // Subtracts plain ticks because ToUniversal() would clamp at year 1. At an offset of +2 hours,
    // 01:00 on the very first day becomes -1 hour, which the mask wraps round and FromBinary()
    // restores.
    return std::int64_t((std::uint64_t(ticks - Clock::UtcOffsetAt(*this, true).Ticks()) & TICKS_MASK) |
                        LOCAL_MARK);
}

std::optional<DateTime> DateTime::FromBinary(std::int64_t binary) {
    bool isLocal = binary < 0;
    std::int64_t ticks = std::int64_t(std::uint64_t(binary) & TICKS_MASK);
    DateTime date(ticks, std::uint64_t(binary) & UNIVERSAL_MARK ? Kind::Universal : Kind::Unspecified);
    if (isLocal) {
        // Valid dates end far below the modulus, so a value within a day of it can only be a
        // wrapped negative one.
        if (ticks > TICKS_MODULUS - PER_DAY) ticks -= TICKS_MODULUS;
        // One day of tolerance at both ends, as the offset added below may bring the ticks back
        // into range. The check at the end decides.
        if (ticks < -PER_DAY || ticks > MAX_TICKS + PER_DAY) return {};
        // The offset is looked up for a date no earlier than year 1, but added to the real,
        // perhaps negative, ticks.
        ticks += Clock::UtcOffsetAt(DateTime(std::max<std::int64_t>(ticks, 0)), false).Ticks();
        date = DateTime(ticks, Kind::Local);
    }
    if (date.ticks < 0 || date.ticks > MAX_TICKS) return {};
    return date;
}

std::string DateTime::ToText(std::string_view pattern) const {
    std::string text;
    while (!pattern.empty()) {
        Piece piece = TakePiece(pattern);
        switch (piece.letter) {
            case 'y':
                Put(text, piece.count == 2 ? Year() % 100 : Year(), piece.count);
                break;
            case 'M':
                Put(text, Month(), piece.count);
                break;
            case 'd':
                Put(text, Day(), piece.count);
                break;
            case 'H':
                Put(text, Hour(), piece.count);
                break;
            case 'm':
                Put(text, Minute(), piece.count);
                break;
            case 's':
                Put(text, Second(), piece.count);
                break;
            case 'f': {
                std::size_t digits = std::min<std::size_t>(piece.count, 7);
                // Cuts off and doesn't round: for 1'239'999 ticks, fff divides by 10'000 and
                // writes 123. More than seven f still write seven digits.
                Put(text, ticks % TimeSpan::PER_SECOND / POWERS[7 - digits], digits);
                break;
            }
            default:
                text += piece.literal;
        }
    }
    return text;
}

// The text must match the whole pattern with exact digit counts and nothing left over; otherwise
// the result is empty.
std::optional<DateTime> DateTime::Parse(std::string_view text, std::string_view pattern, Kind kind) {
    // Fields that the pattern lacks keep these values, so a pattern of only HH:mm gives a time on
    // the first day of year 1.
    int year = 1, month = 1, day = 1, hour = 0, minute = 0, second = 0;
    std::int64_t fraction = 0;
    while (!pattern.empty()) {
        Piece piece = TakePiece(pattern);
        if (!piece.letter) {
            if (!text.starts_with(piece.literal)) return {};
            text.remove_prefix(piece.literal.size());
            continue;
        }
        // A longer fraction would index POWERS below 0.
        if (piece.letter == 'f' && piece.count > 7) return {};
        int number = TakeNumber(text, piece.count);
        if (number < 0) return {};
        switch (piece.letter) {
            case 'y':
                // Two-digit years all fall into this century: 26 is 2026 and 99 is 2099.
                year = piece.count == 2 ? 2000 + number : number;
                break;
            case 'M':
                month = number;
                break;
            case 'd':
                day = number;
                break;
            case 'H':
                hour = number;
                break;
            case 'm':
                minute = number;
                break;
            case 's':
                second = number;
                break;
            default:
                // 250 read by fff is multiplied by 10'000 and gives 2'500'000 ticks, a quarter of
                // a second.
                fraction = number * POWERS[7 - piece.count];
        }
    }
    if (!text.empty()) return {};
    auto date = Make(year, month, day, hour, minute, second, kind);
    // The fraction is less than a second, so it can't push the last second of year 9999 past
    // MAX_TICKS.
    if (date) date->ticks += fraction;
    return date;
}

std::string DateTime::ToIso() const {
    std::string text = ToText("yyyy-MM-ddTHH:mm:ss.fffffff");
    if (kind == Kind::Universal) return text + "Z";
    if (kind == Kind::Unspecified) return text;
    std::int64_t minutes = (ticks - ToUniversal().ticks) / (60 * TimeSpan::PER_SECOND);
    text += minutes < 0 ? '-' : '+';
    // The sign is already written, and the quotient and the remainder of a negative number would
    // both carry it again. -210 minutes become -03:30.
    Put(text, std::abs(minutes) / 60, 2);
    text += ':';
    Put(text, std::abs(minutes) % 60, 2);
    return text;
}

std::optional<DateTime> DateTime::ParseIso(std::string_view text) {
    constexpr std::string_view DAY = "yyyy-MM-dd", TIME = "yyyy-MM-ddTHH:mm:ss";
    // Text no longer than a bare date must be exactly that; the result is midnight of unspecified
    // kind.
    if (text.size() <= DAY.size()) return Parse(text, DAY);
    auto date = Parse(text.substr(0, TIME.size()), TIME);
    if (!date) return {};
    text.remove_prefix(TIME.size());

    if (text.starts_with('.')) {
        text.remove_prefix(1);
        std::size_t digits = std::min(text.find_first_not_of("0123456789"), text.size());
        if (digits == 0) return {};
        std::string_view kept = text.substr(0, std::min<std::size_t>(digits, 7));  // ticks have 7 decimals
        text.remove_prefix(digits);
        std::size_t count = kept.size();
        // ".25" gives 25 * 100'000 = 2'500'000 ticks. Digits after the seventh are skipped without
        // rounding.
        date->ticks += TakeNumber(kept, count) * POWERS[7 - count];
    }
    // Without a zone the date stays unspecified. Past this line the text has at least one
    // character, which the access to text[0] needs.
    if (text.empty()) return date;
    if (text == "Z") return DateTime(date->ticks, Kind::Universal);

    int sign = text[0] == '+' ? 1 : text[0] == '-' ? -1 : 0;
    text.remove_prefix(1);
    int hours = TakeNumber(text, 2);
    // The colon is optional: +02:00 and +0200 mean the same.
    if (text.starts_with(':')) text.remove_prefix(1);
    int minutes = TakeNumber(text, 2);
    // TakeNumber() reports failure as -1, so all checks of the offset can wait until here.
    if (sign == 0 || hours < 0 || hours > 14 || minutes < 0 || minutes > 59 || !text.empty()) return {};
    TimeSpan offset((hours * 60 + minutes) * 60 * TimeSpan::PER_SECOND * sign);
    // 12:00+02:00 is 10:00 universal, then converted to the zone Clock uses. The moment is kept,
    // but not the offset that was written.
    return DateTime(date->ticks - offset.Ticks(), Kind::Universal).ToLocal();
}
