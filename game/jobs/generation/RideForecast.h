#pragma once
// ForecastRide: how long the ride of a job will take, from the starter to the last stand: until all who wait at the
// first stand are in the bus, over the very tiles that it will lead over, and with the rest of those jobs that have
// one.
//
// As the map of the country is needed for that, only the menu can ask.

namespace jobs {

struct JobLevelData;

float ForecastRide(const JobLevelData& job);    // seconds
float ForecastDriving(const JobLevelData& job); // without those in which its passengers get in and rest

// Plans all tiles on another thread, so that the first job board opens at once.
void PrepareForecasts();

void AddForecastCommand();

} // namespace jobs
