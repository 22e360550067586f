/*
 * Logs the current exception by rethrowing it to learn its type; outside a catch block that would
 * terminate the program.
 */
#include "platform/object/Errors.h"

#include <exception>

#include "platform/base/Log.h"

void LogCaughtException(std::string_view about) {
    try {
        throw;
    } catch (const std::exception& problem) {
        Log::Exception(problem.what(), about);
    } catch (...) {
        Log::Exception("an exception of an unknown kind", about);
    }
}
