#pragma once
// Reports that any part of the game can make: about money, progress, errors, advertisements, or under a name of their
// own.

#include "engine/core/Fields.h"

#include <exception>
#include <string>
#include <utility>
#include <vector>

namespace analytics {

GAME_ENUM(ProgressionStatus, int, Undefined, Start, Complete, Fail)
GAME_ENUM(ResourceFlowType, int, Undefined, Source, Sink)
GAME_ENUM(AdAction, int, Undefined, Clicked, Show, FailedShow, RewardReceived, Request, Loaded, Closed, FailedToLoad,
          Impression)
GAME_ENUM(AdType, int, Undefined, Video, RewardedVideo, Playable, Interstitial, OfferWall, Banner, AppOpen)
GAME_ENUM(AdError, int, Undefined, Unknown, Offline, NoFill, InternalError, InvalidRequest, UnableToPrecache)
GAME_ENUM(ErrorSeverity, int, Undefined, Debug, Info, Warning, Error, Critical)

// A name of several parts, from the general to the special: "BuyItems:BuyState:Kerala".
struct CustomEventArgs {
    std::vector<std::string> events = {}; // the parts as they were given
    std::string eventName = {};           // joined by ":"
    float value = 0.0f;

    // The name ends before the first empty part.
    static CustomEventArgs Log(std::vector<std::string> parts);

    RECORD(CustomEventArgs, events, eventName, value)
};

// A step on a path of up to three parts, the coarsest first.
struct ProgressionEventArgs {
    ProgressionStatus progressionStatus = ProgressionStatus::Undefined;
    std::string progression01 = {};
    std::string progression02 = {};
    std::string progression03 = {};

    static ProgressionEventArgs Log(ProgressionStatus status, std::string first, std::string second = {},
                                    std::string third = {}) {
        return {status, std::move(first), std::move(second), std::move(third)};
    }

    RECORD(ProgressionEventArgs, progressionStatus, progression01, progression02, progression03)
};

// The player got or spent money.
struct ResourceEventArgs {
    ResourceFlowType resourceFlowType = ResourceFlowType::Undefined;
    std::string currency = {};
    float amount = 0.0f;
    std::string itemType = {};
    std::string itemId = {};

    static ResourceEventArgs Log(ResourceFlowType flow, std::string currency, float amount, std::string itemType,
                                 std::string itemId) {
        return {flow, std::move(currency), amount, std::move(itemType), std::move(itemId)};
    }

    RECORD(ResourceEventArgs, resourceFlowType, currency, amount, itemType, itemId)
};

struct AdEventArgs {
    AdAction adAction = AdAction::Undefined;
    AdType adType = AdType::Undefined;
    AdError adError = AdError::Undefined;
    std::string adSdkName = {};
    std::string adPlacement = {};
    double adRevenue = 0.0; // dollars for one impression
    std::string adUnitName = {};
    std::string adProvider = {}; // the network that it came from

    static AdEventArgs Log(AdAction action, AdType type, AdError error, double revenue, std::string sdkName,
                           std::string placement, std::string unitName = {}, std::string provider = {}) {
        return {action,
                type,
                error,
                std::move(sdkName),
                std::move(placement),
                revenue,
                std::move(unitName),
                std::move(provider)};
    }

    RECORD(AdEventArgs, adAction, adType, adError, adSdkName, adPlacement, adRevenue, adUnitName, adProvider)
};

struct ErrorEventArgs {
    std::string errorPlace = {};
    ErrorSeverity errorSeverity = ErrorSeverity::Undefined;
    std::exception_ptr exception = nullptr; // what was caught, if anything
    std::string errorMessage = {};

    static ErrorEventArgs Log(std::string place, ErrorSeverity severity, std::exception_ptr caught) {
        return {std::move(place), severity, std::move(caught)};
    }

    RECORD(ErrorEventArgs, errorPlace, errorSeverity, errorMessage)
};

// A step that shows whether advertising for the game was worth it: "first_bus_bought".
struct ConversionEventArgs {
    std::string eventName = {};
    std::string eventValue = {};

    static ConversionEventArgs Log(std::string name, std::string value = {}) {
        return {std::move(name), std::move(value)};
    }

    RECORD(ConversionEventArgs, eventName, eventValue)
};

} // namespace analytics
