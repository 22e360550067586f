/*
 * Plays a prize-campaign service behind an HttpServer, which hands it the requests whose path has
 * no rule of its own. BodyFor chooses by path: pictures, video and the redeem text come back
 * directly, while a POST below /prize_distribution/ is parsed as JSON and answered with an
 * envelope of message, status and data. The settings are read for each request, so a change shows
 * in the next answer. Claim and History share _claimedCodes: the one stores a player's code, the
 * other lists it.
 */
#include "tools/campaigns/CampaignService.h"

#include <array>
#include <initializer_list>
#include <utility>

#include <fmt/format.h>

#include "platform/io/Text.h"
#include "tools/campaigns/CampaignArt.h"

namespace {
struct Offering {
    const char *id, *name, *prize, *redemptionMethod;
    bool hasLogo;
};
/// The last one is running.
constexpr std::array<Offering, 3> OFFERINGS{{{"bun-week", "Bun Week", "A bag of buns", "URL_CODE", true},
                                             {"tea-time", "Tea Time", "A pot of green tea", "CODE", false},
                                             {"coffee-break", "Coffee Break", "A free coffee", "CODE", true}}};
// Index 2 here. An offering added at the end of the table becomes the running one, and the one
// before it moves into the history.
constexpr int RUNNING = OFFERINGS.size() - 1;
constexpr int CAMPAIGN_DAYS = 7;
constexpr const char* WINNING_MESSAGE = "Your next coffee is on us!";
constexpr const char* TERMS =
    "This campaign is made up, and so is its prize.\n\n"
    "One prize for each player. A code holds until the campaign ends, and cannot be exchanged for money, gold or buns."
    "\n\nNothing has to be bought to take part.";

Json ObjectOf(std::initializer_list<std::pair<const char*, Json>> members) {
    Json object = Json::Object();
    for (const auto& [name, value] : members) object.Set(name, value);
    return object;
}

// Goes out with the status of settings.manner, 200 by default, so a client has to read the
// "status" member to tell it from a success.
Json Refusal(const char* message) { return ObjectOf({{"message", message}, {"status", "FAILURE"}}); }
}  // namespace

// The handler keeps this object's address, so the service has to live as long as the server is
// polled.
CampaignService::CampaignService(HttpServer& server, DateTime utcNow) : _address(server.Address()), _start(utcNow) {
    server.Answer("", [this](const HttpServer::Request& request) { return ReplyTo(request); });
}

HttpServer::Reply CampaignService::ReplyTo(const HttpServer::Request& request) {
    // A copy of the manner, so its headers, speed, stall and cut apply to pictures and JSON alike.
    HttpServer::Reply reply = settings.manner;
    try {
        // Without a body, the server says that there is no such thing.
        if (reply.status < 300) reply.body = BodyFor(request);
    } catch (const JsonError&) {
        // The exception comes before a body is assigned, so unless the manner brought one, the
        // server fills in the words for 400.
        reply.status = 400;
    }
    return reply;
}

std::optional<std::string> CampaignService::BodyFor(const HttpServer::Request& request) {
    const std::string& path = request.path;
    if (path == "/picture.jpg") return CampaignArt::Jpeg();
    if (path == "/logo.png") return CampaignArt::LogoPng();
    if (path == "/video.mp4") return CampaignArt::Video();
    if (path == "/redeem.txt") return "Well done. Nothing is redeemed here: this is a test server.\n";
    if (request.method != "POST" || !path.starts_with("/prize_distribution/")) return {};

    const Json body = Json::Parse(request.body);
    Json envelope;
    // At most one of the three endings matches: "/prize_campaign" does not end with "/prize". With
    // none, the envelope stays unset and the path counts as unknown.
    if (path.ends_with("/prize_campaign")) envelope = Offer(body);
    if (path.ends_with("/prize")) envelope = Claim(body);
    if (path.ends_with("/prize_history")) envelope = History(body);
    if (!envelope) return {};
    const std::string text = envelope.ToJson();
    // Half of an object lacks its closing brace and cannot be parsed: of 301 bytes, the first 150
    // are sent. Content-Length is counted from the shortened text, so the transfer itself looks
    // complete.
    return settings.isJsonBroken ? text.substr(0, text.size() / 2) : text;
}

Json CampaignService::Envelope(Json data) const {
    Json envelope = ObjectOf({{"message", "OK"}, {"status", "SUCCESS"}});
    if (settings.hasData) envelope.Set("data", std::move(data));
    return envelope;
}

Json CampaignService::Campaign() const {
    const Offering& offering = OFFERINGS[RUNNING];
    return ObjectOf({{"campaign_id", offering.id},
                     {"campaign_name", offering.name},
                     {"campaign_description", "Take a break! Every player wins a real cup of coffee this week."},
                     {"terms_and_conditions", TERMS},
                     {"start_date", _start.ToIso()},
                     {"end_date", (_start + TimeSpan::FromDays(CAMPAIGN_DAYS)).ToIso()},
                     {"redemption_method", offering.redemptionMethod},
                     {"campaign_promo_image", _address + "/picture.jpg"},
                     {"campaign_promo_video", settings.hasVideo ? Json(_address + "/video.mp4") : Json::None()},
                     {"campaign_promo_video_looping", true},
                     {"campaign_image", _address + "/logo.png"}});
}

Json CampaignService::Offer(const Json& request) {
    Json envelope = Envelope(Campaign());
    // Stands beside "data", not in it, so it is sent even when hasData is off. A text id is handed
    // back, and anything else gets a new one.
    envelope.Set("user_id", request["user_id"].IsText() ? request["user_id"] : Json(Text::NewGuid()));
    return envelope;
}

Json CampaignService::Claim(const Json& request) {
    const Offering& offering = OFFERINGS[RUNNING];
    if (!request["user_id"].IsText()) return Refusal("Unknown player");
    if (request["campaign_id"].AsText() != offering.id) return Refusal("Unknown campaign");
    // An existing entry is kept, so a player who claims again gets the old code, with
    // already_claimed true. The number is the map's size before the insertion plus one:
    // COFFEE-0001 for the first player, COFFEE-0002 for the second. Nothing is taken out of the
    // map, so no number is given twice.
    const auto [claim, isNew] =
        _claimedCodes.try_emplace(request["user_id"].AsText(), fmt::format("COFFEE-{:04}", _claimedCodes.size() + 1));
    return Envelope(ObjectOf({{"campaign_id", offering.id},
                              {"prize_name", offering.prize},
                              {"prize_description", "Hot and freshly ground."},
                              {"winning_message", WINNING_MESSAGE},
                              {"prize_image", _address + "/picture.jpg"},
                              {"redemption_code", claim->second},
                              {"redemption_url", _address + "/redeem.txt"},
                              {"redemption_method", offering.redemptionMethod},
                              {"already_claimed", !isNew}}));
}

Json CampaignService::History(const Json& request) const {
    if (!request["user_id"].IsText()) return Refusal("Unknown player");
    Json entries = Json::Array();
    // Indexes 0 and 1, with GIFT-0001 and GIFT-0002, which are the same for every player.
    for (int index = 0; index < RUNNING; ++index)
        entries.Add(HistoryEntry(index, fmt::format("GIFT-{:04}", index + 1)));
    const auto claim = _claimedCodes.find(request["user_id"].AsText());
    if (claim != _claimedCodes.end()) entries.Add(HistoryEntry(RUNNING, claim->second));
    return Envelope(entries);
}

Json CampaignService::HistoryEntry(int index, const std::string& code) const {
    const Offering& offering = OFFERINGS.at(static_cast<std::size_t>(index));
    // One day back for each place before the running offering: index 0 starts two days before
    // _start, index 1 one day before, and index 2 on _start itself, as in Campaign().
    const DateTime start = _start - TimeSpan::FromDays(RUNNING - index);
    return ObjectOf({{"campaign_id", offering.id},
                     {"campaign_name", offering.name},
                     {"terms_and_conditions", TERMS},
                     {"prize_name", offering.prize},
                     {"winning_message", WINNING_MESSAGE},
                     {"code", code},
                     {"redemption_url", _address + "/redeem.txt"},
                     {"redemption_method", offering.redemptionMethod},
                     {"claim_timestamp", start.ToIso()},
                     {"start_date", start.ToIso()},
                     {"end_date", (start + TimeSpan::FromDays(CAMPAIGN_DAYS)).ToIso()},
                     {"prize_image", _address + "/picture.jpg"},
                     {"campaign_logo_image", offering.hasLogo ? Json(_address + "/logo.png") : Json::None()}});
}
