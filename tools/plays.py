"""What the whole plays in tools/play-* have in common: a player with a folder of saves of his own, who starts the game,
taps what he reads, and whose machine sometimes loses power.

A session is a list of console commands that run one after the other; `see TEXT` makes it fail unless that shows. Each play
ends with code 1 when the game logged an error, or when a figure isn't what was promised.
"""
import argparse
import os
import re
import resource
import shutil
import subprocess
import sys
import tempfile
from datetime import datetime, timezone

ROOT = os.path.dirname(os.path.dirname(os.path.abspath(__file__)))
GAME = os.path.join(ROOT, os.environ.get('BUILD_FOLDER', 'build'), 'busgame')
# Each play begins on the same day at the same hour: on others the game offers other things. In hours from now.
BEGIN = (datetime(2026, 5, 13, 12, tzinfo=timezone.utc) - datetime.now(timezone.utc)).total_seconds() / 3600
POWER_CUT = 9
# Passengers get in, and the bus leaves the stand with them.
DEPARTS = ('see Start engine', 'ride.board', 'wait 60')


class Failed(Exception):
    pass


def get_console_options(commands):
    """For commands that run one after the other."""
    return [word for command in commands for word in ('--console', f'then {command}')]


def play(line):
    game = subprocess.run(line, capture_output=True, text=True, errors='replace', timeout=1500)
    return game.returncode, game.stdout + game.stderr


def play_on_full_disk(line):
    """No file may grow, which the game can't tell from a disk without room."""
    def fill():
        resource.setrlimit(resource.RLIMIT_FSIZE, (0, resource.RLIM_INFINITY))

    log = []
    with subprocess.Popen(line, stdout=subprocess.PIPE, stderr=subprocess.STDOUT, text=True, errors='replace',
                          preexec_fn=fill, restore_signals=False) as game:
        for text in game.stdout:
            log.append(text)
            if text.startswith('seen: Storage Full'):
                resource.prlimit(game.pid, resource.RLIMIT_FSIZE, (resource.RLIM_INFINITY, resource.RLIM_INFINITY))
    return game.returncode, ''.join(log)


class Player:
    def __init__(self, seed, folder=None):
        self.seed = seed
        self.folder = folder or tempfile.mkdtemp(prefix='busgame-play-')
        self.log = ''

    # Returns what the game printed. `commands` are done in order; the last one may be "kill" or "quit". With `clock` it is
    # so many hours later. On a full disk there is room again once the player was told so. What opens by itself in the menu
    # stays closed, unless he is greeted; that goes for the first steps of a new player, too.
    def start(self, name, *commands, seconds=240, scene=None, clock=0, is_disk_full=False, may_complain=False,
              is_greeted=False):
        line = [GAME, '--headless', '--frames', '30', '--seed', str(self.seed), '--data', self.folder, '--seconds', str(seconds)]
        line += ['--clock', str(BEGIN + clock)]
        line += ['--scene', scene] if scene else []
        line += [] if is_greeted or scene else ['--console', 'menu.quiet']
        line += get_console_options(commands)
        result, self.log = play_on_full_disk(line) if is_disk_full else play(line)
        expected = POWER_CUT if commands and commands[-1].endswith('kill') else 0
        errors = [text for text in self.log.splitlines() if text.startswith('Error')]
        if result != expected or errors and not may_complain:
            raise Failed(f'{name}: ended with {result}\n  ' + '\n  '.join(errors[:8]))
        print(f'  {name}', flush=True)
        return self.log

    # The first amount in what `see` found: "25,000".
    def get_seen_amount(self, words):
        line = next(line for line in self.log.splitlines() if line.startswith('seen: ') and words in line)
        return int(re.search(r'\d[\d,]*', line).group().replace(',', ''))

    # What `player.show` says: {"cash": 5000, ...}
    def get_balance(self):
        text = self.start('(looks at his money)', 'player.show', 'quit', seconds=20)
        return {key.lower(): int(value) for key, value in re.findall(r'\b(Cash|Gems|Keys|Level)[ :=]+(-?\d+)', text)}


def expect(name, actual, wanted):
    if isinstance(wanted, dict) and actual != wanted:
        different = [key for key in {**actual, **wanted} if actual.get(key) != wanted.get(key)]
        raise Failed(f'{name}: {", ".join(different)} changed')
    if actual != wanted:
        raise Failed(f'{name}: {actual}, not {wanted}')


def main(play, description):
    options = argparse.ArgumentParser(description=description)
    options.add_argument('--seeds', type=int, default=1, help='plays it so many times, each another game')
    options.add_argument('--keep', action='store_true', help='leaves the folders with saves')
    options = options.parse_args()
    subprocess.run([os.path.join(ROOT, 'tools', 'build'), 'busgame'], check=True)
    for seed in range(1, options.seeds + 1):
        print(f'{os.path.basename(sys.argv[0])}, seed {seed}')
        player = Player(seed)
        try:
            play(player)
        except Failed as failure:
            print(f'FAILED: {failure}\n  saves: {player.folder}')
            sys.exit(1)
        if not options.keep:
            shutil.rmtree(player.folder)
    print('well played')
