#pragma once
// Dates and time spans in ticks of 100 ns. A date counts from 1 January of year 1 and knows whether it is
// local or universal. ToBinary() packs ticks and kind into 64 bits, the form in which dates are saved.

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

class TimeSpan {
public:
    static constexpr std::int64_t PER_SECOND = 10'000'000;

    constexpr TimeSpan() = default;
    constexpr explicit TimeSpan(std::int64_t ticks) : ticks(ticks) {}
    static TimeSpan FromSeconds(double seconds);
    static TimeSpan FromMinutes(double minutes) { return FromSeconds(minutes * 60); }
    static TimeSpan FromHours(double hours) { return FromSeconds(hours * 3600); }
    static TimeSpan FromDays(double days) { return FromSeconds(days * 86400); }

    std::int64_t Ticks() const { return ticks; }
    double TotalSeconds() const { return double(ticks) / double(PER_SECOND); }
    double TotalMinutes() const { return TotalSeconds() / 60; }
    double TotalDays() const { return TotalSeconds() / 86400; }
    // Whole parts: 1 day 2:03:04 has Days 1, Hours 2, Minutes 3, Seconds 4.
    int Days() const { return int(ticks / (86400 * PER_SECOND)); }
    int Hours() const { return int(ticks / (3600 * PER_SECOND) % 24); }
    int Minutes() const { return int(ticks / (60 * PER_SECOND) % 60); }
    int Seconds() const { return int(ticks / PER_SECOND % 60); }

    constexpr auto operator<=>(const TimeSpan&) const = default;
    constexpr TimeSpan operator+(TimeSpan o) const { return TimeSpan(ticks + o.ticks); }
    constexpr TimeSpan operator-(TimeSpan o) const { return TimeSpan(ticks - o.ticks); }

private:
    std::int64_t ticks = 0;
};

class DateTime {
public:
    enum class Kind { Unspecified = 0, Universal = 1, Local = 2 };

    constexpr DateTime() = default;
    constexpr explicit DateTime(std::int64_t ticks, Kind kind = Kind::Unspecified)
        : ticks(ticks), kind(kind) {}
    DateTime(int year, int month, int day, int hour = 0, int minute = 0, int second = 0,
             Kind kind = Kind::Unspecified);

    // The current date of engine/core/Clock.h, which is virtual in a headless run.
    static DateTime Now();
    static DateTime UtcNow();
    static DateTime FromUnixSeconds(std::int64_t seconds);

    std::int64_t Ticks() const { return ticks; }
    Kind GetKind() const { return kind; }
    DateTime ToLocal() const;      // unspecified dates count as universal
    DateTime ToUniversal() const;  // unspecified dates count as local
    std::int64_t UnixSeconds() const;

    int Year() const;
    int Month() const;
    int Day() const;
    int DayOfYear() const;
    int Hour() const;
    int Minute() const;
    int Second() const;
    int Millisecond() const;
    DateTime Date() const;  // midnight of that day

    // A local date is stored as universal time with the highest bit set, so its number is negative.
    std::int64_t ToBinary() const;
    static std::optional<DateTime> FromBinary(std::int64_t binary);

    // Patterns of yyyy MM dd HH mm ss fff and literal characters ('T' and 'Z' in quotes or bare).
    std::string ToText(std::string_view pattern) const;
    static std::optional<DateTime> Parse(std::string_view text, std::string_view pattern,
                                         Kind kind = Kind::Unspecified);
    std::string ToIso() const;  // 2026-05-01T12:00:00.0000000Z; local dates end with their UTC offset
    static std::optional<DateTime> ParseIso(std::string_view text);

    // Compares only the ticks: a local and a universal date aren't converted.
    friend bool operator==(DateTime a, DateTime b) { return a.ticks == b.ticks; }
    friend auto operator<=>(DateTime a, DateTime b) { return a.ticks <=> b.ticks; }
    // The result is clamped to the years 1 to 9999.
    DateTime operator+(TimeSpan span) const;
    DateTime operator-(TimeSpan span) const { return *this + TimeSpan(-span.Ticks()); }
    TimeSpan operator-(DateTime other) const { return TimeSpan(ticks - other.ticks); }

private:
    std::int64_t ticks = 0;
    Kind kind = Kind::Unspecified;
};
