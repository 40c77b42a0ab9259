"""Writes data assets below content/, for the tools that make them from formulas. With --check as its argument such a tool
only tells whether it has to run again."""
import json
import pathlib
import sys

CONTENT = pathlib.Path(__file__).resolve().parent.parent / 'content'


def write(table):
    """One line for each member, and for each row of a list."""
    row = lambda value: json.dumps(value, ensure_ascii=False)
    member = lambda value: ('[\n    ' + ',\n    '.join(map(row, value)) + '\n  ]'
                            if isinstance(value, list) and value else row(value))
    return '{\n  ' + ',\n  '.join(f'"{name}": {member(value)}' for name, value in table.items()) + '\n}\n'


def update(folder, tables):
    """`tables` by name, which may hold folders: {'Models/Coach': {'type': ...}}."""
    files = {CONTENT / folder / f'{name}.json': write(table) for name, table in tables.items()}
    outdated = [path for path, text in files.items() if not path.exists() or path.read_text() != text]
    if '--check' in sys.argv:
        names = ', '.join(path.stem for path in outdated)
        sys.exit(f'outdated, run {pathlib.Path(sys.argv[0]).name}: {names}' if outdated else 0)
    for path in outdated:
        path.parent.mkdir(parents=True, exist_ok=True)
        path.write_text(files[path])
