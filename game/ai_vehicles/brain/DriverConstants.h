#pragma once
// DriverConstants: figures of an AI driver's mind that are the same for all: metres, m/s and seconds. What differs
// between drivers stands in DriverSettings.

#include "engine/maths/Vector.h"

namespace ai_vehicles {

struct DriverConstants {
    // Lane steps and who merges
    static constexpr float HopHoldShort = 0.5f;
    static constexpr float HopHeldRelaxAfter = 2.0f;
    static constexpr float MergeCourtesyGap = 6.0f;
    static constexpr float MergeCourtesyMaxWait = 15.0f;
    static constexpr int MergeCourtesyScan = 8;
    static constexpr float MergeRequestTtl = 0.5f;
    static constexpr float HopSweepMargin = 0.3f;
    static constexpr int MaxHopShift = 2;
    static constexpr float HopSweepEarly = 3.0f;
    static constexpr float HopSweepHeight = 0.6f;
    static constexpr float EarlyHopAhead = 5.0f;
    static constexpr float RoadEdgeLength = 40.0f;
    static constexpr float HopSettleLeft = 0.3f;
    static constexpr float HopSettleMinDecay = 8.0f;
    static constexpr float HopSettleDecayPerLength = 0.75f;
    static constexpr float SettleSampleStep = 2.0f;
    static constexpr float OpenStartMinAhead = 3.0f;

    // Passing
    static constexpr float GraphCreepSpeed = 2.0f;
    static constexpr float PassAlongsideSpeed = 8.0f;
    static constexpr float PassAlongsideClear = 0.6f;
    static constexpr float CreepFullLockSlack = 1.5f;
    static constexpr float MovingBodySpeed = 0.5f;
    static constexpr float KeepSideBendCutoffDeg = 40.0f;
    static constexpr float OncomingCastStep = 12.0f;
    static constexpr float BroadPhaseMaxWindow = 40.0f;
    static constexpr float PassAccel = 2.0f; // m/s²
    static constexpr float ContactGap = 0.3f;
    static constexpr float PinnedReverseScale = 3.0f;
    static constexpr float GraphPassStallTime = 5.0f;
    static constexpr float GraphPassStallDistance = 1.5f;
    static constexpr float GraphPassCreepWindow = 8.0f;
    static constexpr float PullOutSlack = 0.5f;
    static constexpr float UnseenLeadCreepZone = 4.0f;

    // The lead along the route, in bends
    static constexpr float RouteLeadMinSpeed = 10.0f;
    static constexpr float HairpinLeadMinSpeed = 3.0f;
    static constexpr float RouteLeadBoxReach = 25.0f;
    static constexpr float RouteLeadInterval = 0.2f;
    static constexpr float RouteLeadOnLine = 1.8f;

    // Fixed things, and what stands beside the path
    static constexpr float StaticStopGap = 1.0f;
    static constexpr float StaticPathMargin = 0.2f;
    static constexpr float StaticBrakeLatency = 0.25f;
    static constexpr float StaticClearance = 1.0f;
    static constexpr float StaticMaxSteer = 1.5f;
    static constexpr float StaticDeadAhead = 0.3f;
    static constexpr float StaticLength = 4.5f; // of what it only sees the end of
    static constexpr float StaticNotice = 15.0f;
    static constexpr float OffPathCrawlSpeed = 2.5f;
    static constexpr float OffPathMargin = 0.5f;

    // Vehicles that cut in
    static constexpr float CutInMaxReach = 75.0f;
    static constexpr float CutInMaxHorizon = 3.5f;
    static constexpr float CutInHalfLength = 2.5f;
    static constexpr float CutInMargin = 0.3f;
    static constexpr float CutInHornDistance = 6.0f;

    // The last guard, and how soon a driver reacts
    static constexpr float ContactGuardMinSpeed = 0.3f;
    static constexpr float ContactGuardLatency = 0.5f;
    static constexpr float ContactGuardBrakeFraction = 0.6f;
    static constexpr float ContactGuardMargin = 1.0f;
    static constexpr float ContactGuardMaxReach = 12.0f;
    static constexpr float ContactGuardGap = 0.5f;
    static constexpr float NoticeLatency = 0.4f;
    static constexpr float ComfortableBrakes = 0.6f; // of the full ones
    static constexpr float EmergencyLatency = 0.2f;
    static constexpr float ReverseEnvelopeGap = 0.5f;

    // Signals, holds, lane steps
    static constexpr float SignalDemandRange = 40.0f;
    static constexpr float SignalDemandInterval = 0.25f;
    static constexpr float HoldAcceptRadius = 15.0f;
    static constexpr float LaneStepRetryInterval = 0.2f;
    static constexpr float RearArmLeadTime = 0.5f;

    // Queues at traffic controls
    static constexpr float PassControlScanMax = 150.0f;
    static constexpr float QueueCrawlSpeed = 2.0f;
    static constexpr float QueueHeadway = 2.0f;
    static constexpr int QueueWalkMax = 12;

    // Squeezing through
    static constexpr float SqueezeStep = 0.1f;
    static constexpr float SqueezeLookPast = 8.0f;
    static constexpr float SqueezeKerbTolerance = 0.12f;

    // The choice of a pass, and what the others will do meanwhile
    static constexpr float PassLeadForgetDistance = 80.0f;
    static constexpr float PassMinGain = 0.5f;
    static constexpr float SidestepStripLength = 35.0f;
    static constexpr float PassLaneSlot = 30.0f;
    static constexpr float MergeBackLookAhead = 100.0f;
    static constexpr float RearMaxGain = 20.0f;
    static constexpr float PredictHorizon = 1.5f;
    static constexpr float PredictStripHalfWidth = 2.0f;
    static constexpr float PredictAheadWindow = 6.0f;
    static constexpr float PredictCarHalfLength = 2.5f;
    static constexpr float PredictMaxHorizon = 3.5f;
    static constexpr float ClosedLaneMinGain = 5.0f;
    static constexpr int LaneWalkAttempts = 3;
    static constexpr engine::Vector2 ClosedLaneJoinAhead{3.0f, 25.0f}; // nearest and farthest
};

} // namespace ai_vehicles
