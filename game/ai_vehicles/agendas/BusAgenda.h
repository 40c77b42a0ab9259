#pragma once
// BusAgenda: from stop to stop, waiting at each for passengers. A stop that can't be reached is left out.

#include "game/ai_vehicles/agendas/IVehicleAgenda.h"

#include <vector>

namespace ai_vehicles {

class BusAgenda : public IVehicleAgenda {
public:
    struct Stop {
        int StopWaypoint = traffic::noWaypoint;
        float BoardSeconds = 0.0f;
        bool ReverseExit = false; // backs out of its bay
        float ReverseDistance = 0.0f;
        int ResumeWaypointId = traffic::noWaypoint; // where it goes on then
    };

    CLASS_ENUM(Phase, int, ToStop, Boarding, Departing, Done, Failed)

    explicit BusAgenda(std::vector<Stop> stops, bool loop = false) : _stops(std::move(stops)), _loop(loop) {}
    ~BusAgenda() override { OnRevoked(); }

    AgendaStatus GetStatus() const override;
    Phase GetPhase() const { return _phase; }
    // Seconds until it leaves the stop where it boards.
    float GetBoardingLeft() const { return _phase == Phase::Boarding ? _boardRemaining : 0.0f; }
    // It stays there at least so long: somebody is on the steps.
    void StayFor(float seconds) { _boardRemaining = std::max(_boardRemaining, seconds); }
    void OnAssigned(IAgendaContext& context, IDriverActuator& driver) override;
    void Tick(float seconds) override;
    void OnRevoked() override;

private:
    void OnEvent(const AgendaEvent& event);
    void GoToCurrentStop();
    void Advance();
    void SkipStop();
    void StartBoarding();
    void StartDeparting();

    std::vector<Stop> _stops;
    bool _loop;
    IAgendaContext* _context = nullptr; // while it is assigned
    IDriverActuator* _drive = nullptr;
    engine::Token _listener = 0;
    Phase _phase = Phase::ToStop;
    std::size_t _stopIndex = 0;
    float _boardRemaining = 0.0f;        // seconds
    std::size_t _skipsSinceProgress = 0; // stops left out one after the other
};

} // namespace ai_vehicles
