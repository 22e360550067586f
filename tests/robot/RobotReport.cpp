/*
 * Turns a diary into lines of text without changing it. ByMinutes and ByDays share MilestoneLines
 * and differ in the function that makes a number of a milestone; Income adds up the takings of
 * each minute over longer stretches.
 */
#include "tests/robot/RobotReport.h"

#include <fmt/format.h>

#include <algorithm>
#include <functional>
#include <vector>

#include "tests/robot/RobotDiary.h"

namespace {
constexpr double MINUTE = RobotDiary::MINUTE, HALF_HOUR = 30 * MINUTE;

std::string Line(std::string_view name, double value) { return fmt::format("{:<31}\t{:.2f}\n", name, value); }

// The function is called only for milestones that were reached, so it may read their seconds
// without a test.
std::string MilestoneLines(const RobotDiary& diary, const std::function<double(const RobotDiary::Milestone&)>& when) {
    std::string text;
    for (const RobotDiary::Milestone& milestone : diary.Milestones())
        text += milestone.seconds ? Line(milestone.name, when(milestone)) : fmt::format("{:<31}\t-\n", milestone.name);
    return text;
}

/// Between the purchases of the first half hour. The first lessons, in which there is nothing to choose, are left out.
std::string GapLines(const RobotDiary& diary) {
    // The name has to match a milestone of the diary exactly, since the result is used without a
    // test for the end.
    const auto lessons = std::ranges::find(diary.Milestones(), "first three lessons", &RobotDiary::Milestone::name);
    const std::vector<double>& times = diary.PurchaseTimes();
    std::vector<double> gaps;
    // Starts at 1 because a gap needs an earlier purchase. The times rise, so the first one past
    // the half hour ends the loop.
    for (size_t i = 1; i < times.size() && times[i] <= HALF_HOUR; ++i) {
        // Only the later purchase has to fall after the lessons. If they were never finished, no
        // gap counts and the text stays empty.
        if (lessons->seconds && times[i] > *lessons->seconds) gaps.push_back(times[i] - times[i - 1]);
    }
    if (gaps.empty()) return {};
    std::ranges::sort(gaps);
    // Of 20 sorted gaps this takes index 18, the second longest; of 10 it takes index 9, the
    // longest itself.
    return Line("9 in 10 gaps under", gaps[gaps.size() * 9 / 10]) + Line("longest gap", gaps.back());
}
}  // namespace

std::string RobotReport::ByMinutes(const RobotDiary& diary) {
    const RobotDiary::FirstHour& hour = diary.InFirstHour();
    return MilestoneLines(diary, [](const auto& milestone) { return *milestone.seconds / MINUTE; }) + GapLines(diary) +
           Line("gold in first hour", hour.gold) + Line("goals in first hour", hour.goals) +
           Line("road stages in first hour", hour.roadStages);
}

std::string RobotReport::ByDays(const RobotDiary& diary, int visitsPerDay) {
    // The 1.0 keeps the fraction: with four visits a day, visit 3 gives 1.75.
    return MilestoneLines(diary, [=](const auto& milestone) { return 1 + 1.0 * milestone.visit / visitsPerDay; });
}

std::string RobotReport::Income(const RobotDiary& diary, int minutes) {
    const std::vector<RobotDiary::Takings>& takings = diary.TakingsByMinute();
    std::string text;
    // A last stretch that is not full is left out: 25 minutes in tens give lines until 10 and 20.
    // The length must be above 0, or the loop would not advance.
    for (int end = minutes; end <= std::ssize(takings); end += minutes) {
        double money = 0, bills = 0;
        for (int minute = end - minutes; minute < end; ++minute) {
            money += takings[minute].money;
            bills += takings[minute].bills;
        }
        text += Line(fmt::format("money a second until {}", end), money / minutes / MINUTE);
        text += Line(fmt::format("bills a minute until {}", end), bills / minutes);
    }
    return text;
}
