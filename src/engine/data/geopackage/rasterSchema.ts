/** Tables that a file needs for pictures, and for grids of real values. */
import { wgs84 } from '../../geometry/crs'

export const tileTables = `
CREATE TABLE IF NOT EXISTS gpkg_tile_matrix_set (
  table_name TEXT NOT NULL PRIMARY KEY,
  srs_id INTEGER NOT NULL,
  min_x DOUBLE NOT NULL, min_y DOUBLE NOT NULL, max_x DOUBLE NOT NULL, max_y DOUBLE NOT NULL,
  CONSTRAINT fk_gtms_table_name FOREIGN KEY (table_name) REFERENCES gpkg_contents(table_name),
  CONSTRAINT fk_gtms_srs FOREIGN KEY (srs_id) REFERENCES gpkg_spatial_ref_sys(srs_id)
);
CREATE TABLE IF NOT EXISTS gpkg_tile_matrix (
  table_name TEXT NOT NULL,
  zoom_level INTEGER NOT NULL,
  matrix_width INTEGER NOT NULL, matrix_height INTEGER NOT NULL,
  tile_width INTEGER NOT NULL, tile_height INTEGER NOT NULL,
  pixel_x_size DOUBLE NOT NULL, pixel_y_size DOUBLE NOT NULL,
  CONSTRAINT pk_ttm PRIMARY KEY (table_name, zoom_level),
  CONSTRAINT fk_tmm_table_name FOREIGN KEY (table_name) REFERENCES gpkg_contents(table_name)
);
`

/** Ours: what the values of a classified grid stand for, and their colours; NULL: not drawn. */
export const classTable = `
CREATE TABLE IF NOT EXISTS main.gpkgext_quorvi_classes (
  dataset TEXT NOT NULL,
  value INTEGER NOT NULL,
  color TEXT,
  name TEXT NOT NULL,
  PRIMARY KEY (dataset, value)
);
INSERT OR IGNORE INTO main.gpkg_extensions VALUES
  ('gpkgext_quorvi_classes', 'value', 'quorvi_datasets', 'Kinds of dataset and field', 'read-write');
`

/**
 * Ours: the whole cells of tiles whose values need more digits than the 32 bits that the file format gives them. One
 * counts as long as the tile still holds what 32 bits keep of it, so whatever others write there goes before it.
 */
export const digitTable = `
CREATE TABLE IF NOT EXISTS main.gpkgext_quorvi_digits (
  dataset TEXT NOT NULL,
  zoom_level INTEGER NOT NULL,
  tile_column INTEGER NOT NULL,
  tile_row INTEGER NOT NULL,
  cells BLOB NOT NULL,
  PRIMARY KEY (dataset, zoom_level, tile_column, tile_row)
);
INSERT OR IGNORE INTO main.gpkg_extensions VALUES
  ('gpkgext_quorvi_digits', 'cells', 'quorvi_datasets', 'Kinds of dataset and field', 'read-write');
`

const coverage = 'http://docs.opengeospatial.org/is/17-066r1/17-066r1.html'

/** Cells without a value hold this number. */
export const emptyCell = -9999

export const gridTables = `
INSERT OR IGNORE INTO gpkg_extensions VALUES
  ('gpkg_2d_gridded_coverage_ancillary', NULL, 'gpkg_2d_gridded_coverage', '${coverage}', 'read-write'),
  ('gpkg_2d_gridded_tile_ancillary', NULL, 'gpkg_2d_gridded_coverage', '${coverage}', 'read-write');
CREATE TABLE IF NOT EXISTS gpkg_2d_gridded_coverage_ancillary (
  id INTEGER PRIMARY KEY AUTOINCREMENT NOT NULL,
  tile_matrix_set_name TEXT NOT NULL UNIQUE,
  datatype TEXT NOT NULL DEFAULT 'integer',
  scale REAL NOT NULL DEFAULT 1.0,
  offset REAL NOT NULL DEFAULT 0.0,
  precision REAL DEFAULT 1.0,
  data_null REAL,
  grid_cell_encoding TEXT DEFAULT 'grid-value-is-center',
  uom TEXT,
  field_name TEXT DEFAULT 'Height',
  quantity_definition TEXT DEFAULT 'Height',
  CONSTRAINT fk_g2dgtct_name FOREIGN KEY (tile_matrix_set_name) REFERENCES gpkg_tile_matrix_set(table_name)
    CHECK (datatype IN ('integer', 'float'))
);
CREATE TABLE IF NOT EXISTS gpkg_2d_gridded_tile_ancillary (
  id INTEGER PRIMARY KEY AUTOINCREMENT NOT NULL,
  tpudt_name TEXT NOT NULL,
  tpudt_id INTEGER NOT NULL,
  scale REAL NOT NULL DEFAULT 1.0,
  offset REAL NOT NULL DEFAULT 0.0,
  min REAL DEFAULT NULL, max REAL DEFAULT NULL, mean REAL DEFAULT NULL, std_dev REAL DEFAULT NULL,
  CONSTRAINT fk_g2dgtat_name FOREIGN KEY (tpudt_name) REFERENCES gpkg_contents(table_name),
  UNIQUE (tpudt_name, tpudt_id)
);
`

/** The format wants it named in every file with grids, whether anything lies in it or not. */
export const systemOfHeights = { ...wgs84, name: 'WGS 84 with heights', code: 4979 }

export const coverageExtension = (table: string) =>
  [table, 'tile_data', 'gpkg_2d_gridded_coverage', coverage, 'read-write'] as const
