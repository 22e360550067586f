#pragma once

#include <string>

class RobotDiary;

/// A diary as text: one figure a line, its name and its value with a tab between them. "-" stands for "not reached".
namespace RobotReport {

/// The milestones in minutes of play, and the figures of the first hour.
std::string ByMinutes(const RobotDiary& diary);
/// The milestones in days, from 1. With four visits a day, 2.25 is the second visit of the second day.
std::string ByDays(const RobotDiary& diary, int visitsPerDay);
/// What came in during each stretch of so many minutes, as money a second and bills a minute.
std::string Income(const RobotDiary& diary, int minutes);

}  // namespace RobotReport
